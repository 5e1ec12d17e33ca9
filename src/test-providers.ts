import { ComponentFixtureAutoDetect } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';

/** Providers for all unit tests: Ionic's controllers, and automatic change detection. */
export default [provideIonicAngular({ useSetInputAPI: true }), { provide: ComponentFixtureAutoDetect, useValue: true }];
