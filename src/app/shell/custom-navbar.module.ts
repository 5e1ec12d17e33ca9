import { NgModule } from '@angular/core';
import { CustomNavbarComponent } from './custom-navbar.component';

/** The header, for modules that show it. It brings its menu drawer along. */
@NgModule({ imports: [CustomNavbarComponent], exports: [CustomNavbarComponent] })
export class CustomNavbarModule {}
