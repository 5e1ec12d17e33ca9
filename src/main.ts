import { importProvidersFrom } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app/app.component';
import { AppModule } from './app/app.module';
import { replaceForbiddenStorages } from './core/util/browser-storage';
import { installNumberHelpers } from './core/util/number';

replaceForbiddenStorages();
installNumberHelpers();

bootstrapApplication(AppComponent, { providers: [importProvidersFrom(AppModule)] }).catch((error) =>
  console.error(error),
);
