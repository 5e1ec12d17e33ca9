import { NgModule } from '@angular/core';
import { SharedPagesModule } from '../../core/shell/shared-pages.module';
import { CustomNavbarModule } from '../shell/custom-navbar.module';

/** Shared parts for order pages that are declared in a module. Standalone pages import each part separately. */
@NgModule({ exports: [SharedPagesModule, CustomNavbarModule] })
export class OrderSharedModule extends SharedPagesModule {}
