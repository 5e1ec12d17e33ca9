import { Component, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { SlidesComponent } from '../../core/shell/slides.component';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Environment } from '../settings/environment';
import { CloseButtonComponent } from '../shared/close-button.component';
import { FailedLoadComponent } from '../shared/failed-load.component';
import { FieldComponent } from '../shared/field.component';
import { HeartComponent } from '../shared/heart.component';
import { NoticeComponent } from '../shared/notice.component';
import { PagerComponent } from '../shared/pager.component';
import { PasswordFieldComponent } from '../shared/password-field.component';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { ICON_SHEETS } from './icon-sheets.data';

/** The living style guide, with components for new screens. */
@Component({
  selector: 'app-dev-ui-toolkit',
  templateUrl: './dev-ui-toolkit.component.html',
  styleUrl: './dev-ui-toolkit.component.css',
  imports: [
    CloseButtonComponent,
    CustomFooterComponent,
    FailedLoadComponent,
    FieldComponent,
    HeartComponent,
    IonContent,
    NoticeComponent,
    PagerComponent,
    PasswordFieldComponent,
    ReactiveFormsModule,
    SlidesComponent,
    SvgIconComponent,
  ],
})
export class DevUiToolkitComponent {
  readonly environment = Environment;
  protected readonly iconSheets = ICON_SHEETS;

  protected readonly firstName = new FormControl('Ann');
  protected readonly lastName = new FormControl('', Validators.required);
  protected readonly password = new FormControl('unwrapped');
  protected readonly isFavorite = signal(false);
  protected readonly failedLoad = { repeat: () => undefined };

  protected readonly pangram = 'The quick brown fox jumps over the lazy dog.';
  protected readonly buttons = ['primary', 'secondary', 'tertiary'];
  protected readonly wraps = ['leaf', 'gingham', 'stripe', 'crinkle', 'seed', 'grill'];
  protected readonly colours =
    'maple maple-deep maple-blush sky-1 sky-2 sky-3 lake syrup bark color-success color-error'.split(' ');

  constructor() {
    // A field shows its errors only after it was changed.
    this.lastName.markAsDirty();
  }
}
