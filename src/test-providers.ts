import { ComponentFixtureAutoDetect } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';

/** What every test bed knows: Ionic's controllers, and pages that redraw by themselves. */
export default [provideIonicAngular({ useSetInputAPI: true }), { provide: ComponentFixtureAutoDetect, useValue: true }];
