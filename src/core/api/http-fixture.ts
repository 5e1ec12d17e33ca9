/*
 * Builds the test module for interceptor specs: Angular's client in front, a simulated server
 * behind, and the given interceptor between them.
 */
import { HTTP_INTERCEPTORS, HttpInterceptor, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { Provider, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';

/** Sends the test's requests only through this interceptor, and returns the simulated server. */
export function httpThrough(interceptor: Type<HttpInterceptor>, ...providers: Provider[]): HttpTestingController {
  // `useExisting` takes the interceptor from the injector, so a test that injects it gets the
  // instance in use.
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      { provide: HTTP_INTERCEPTORS, useExisting: interceptor, multi: true },
      providers,
    ],
  });
  return TestBed.inject(HttpTestingController);
}
