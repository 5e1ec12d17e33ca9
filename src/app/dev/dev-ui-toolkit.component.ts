import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Environment } from '../settings/environment';
import { CustomFooterComponent } from '../shell/custom-footer.component';
import { ICON_SHEETS } from './icon-sheets.data';

/** The living style guide: build new screens from what stands here. */
@Component({
  selector: 'app-dev-ui-toolkit',
  templateUrl: './dev-ui-toolkit.component.html',
  styleUrl: './dev-ui-toolkit.component.css',
  imports: [CustomFooterComponent, IonContent, SvgIconComponent],
})
export class DevUiToolkitComponent {
  readonly environment = Environment;
  protected readonly iconSheets = ICON_SHEETS;
  protected readonly pangram = 'The quick brown fox jumps over the lazy dog.';
  protected readonly buttons = ['primary', 'secondary', 'tertiary'];
  protected readonly wraps = ['leaf', 'gingham', 'stripe', 'crinkle', 'seed', 'grill'];
  protected readonly colours =
    'maple maple-deep maple-blush sky-1 sky-2 sky-3 lake syrup bark color-success color-error'.split(' ');
}
