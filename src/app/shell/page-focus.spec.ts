import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { RouteReuseStrategy, Router, provideRouter } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { firstValueFrom } from 'rxjs';
import { PageFocusDirective } from './page-focus';

const isLoaded = signal(false);

@Component({ template: '<h1>Menu</h1><button>Order</button>' })
class MenuPage {}

@Component({ template: '@if (isLoaded()) {<h1>Product</h1>}' })
class ProductPage {
  protected readonly isLoaded = isLoaded;
}

@Component({
  template: '<ion-router-outlet /><button>Account</button>',
  imports: [IonRouterOutlet, PageFocusDirective],
})
class Shell {}

test('focuses the heading of a new page, even a late one, and after Back the button that opened the page', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'menu', component: MenuPage },
        { path: 'product', component: ProductPage },
      ]),
      { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    ],
  });
  const { nativeElement, debugElement } = TestBed.createComponent(Shell);
  document.body.append(nativeElement);
  const router = TestBed.inject(Router);
  const account = (nativeElement as HTMLElement).querySelector('button')!;
  const focused = (text: string) => vi.waitFor(() => expect(document.activeElement?.textContent).toBe(text));

  await router.navigateByUrl('/menu');
  const order = await vi.waitUntil(() => (nativeElement as HTMLElement).querySelector('button'));
  order.focus();
  await router.navigateByUrl('/product');
  await vi.waitFor(() => expect(document.activeElement).toBe(document.body));
  isLoaded.set(true);
  await focused('Product');
  await router.navigateByUrl('/menu');
  await focused('Order');
  expect(order.tabIndex).toBe(0);

  const outlet = debugElement.query(By.directive(IonRouterOutlet)).injector.get(IonRouterOutlet);
  const arrived = firstValueFrom(outlet.stackDidChange);
  let whileOpening: Element | null = order;
  outlet.stackWillChange.subscribe(() => {
    whileOpening = document.activeElement;
    account.focus();
  });
  await router.navigateByUrl('/product');
  await arrived;
  expect(whileOpening, 'another Enter must not use the opener again').toBe(document.body);
  expect(document.activeElement, 'what the guest has focused while the page opened').toBe(account);
});
