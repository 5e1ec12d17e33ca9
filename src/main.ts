import { platformBrowser } from '@angular/platform-browser';
import { AppModule } from './app/app.module';
import { installNumberHelpers } from './core/util/number';

installNumberHelpers();

platformBrowser()
  .bootstrapModule(AppModule)
  .catch((error) => console.error(error));
