import { NgModule } from '@angular/core';
import { SharedPagesModule } from '../../core/shell/shared-pages.module';
import { CustomNavbarModule } from '../shell/custom-navbar.module';

/** What order pages that are declared in a module take in at once. Standalone ones import each part by itself. */
@NgModule({ exports: [SharedPagesModule, CustomNavbarModule] })
export class OrderSharedModule extends SharedPagesModule {}
