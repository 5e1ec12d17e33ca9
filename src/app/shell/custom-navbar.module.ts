import { NgModule } from '@angular/core';
import { CustomNavbarComponent } from './custom-navbar.component';

@NgModule({ imports: [CustomNavbarComponent], exports: [CustomNavbarComponent] })
export class CustomNavbarModule {}
