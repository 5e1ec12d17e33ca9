import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocationHoursBase } from '../../core/locations/location-hours.base';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';

/** The opening hours in sections, of which at most one is open. */
@Component({
  selector: 'app-custom-basic-location-hours-accordion',
  template: `
    @for (section of sections(); track section.tab) {
      @let isOpen = section.tab === currentTab();
      <h3>
        <button
          type="button"
          class="option-card"
          [class.active]="isOpen"
          [attr.aria-expanded]="isOpen"
          (click)="onHandoffChange(section.tab, true)"
        >
          {{ section.label | translate }} Hours
          <svg type="dropdown-down-16"></svg>
        </button>
      </h3>
      @if (isOpen) {
        <table>
          @for (row of section.hours; track row.day) {
            <tr>
              <th scope="row">{{ row.day }}:</th>
              <td>{{ row.hours }}</td>
            </tr>
          }
        </table>
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    h3 {
      margin-bottom: var(--space-2);
      font-size: var(--text-h7);
    }
    .active > .icon {
      rotate: 180deg;
    }
    table {
      width: 100%;
      margin-bottom: var(--space-3);
    }
    th {
      font-weight: 600;
      text-align: start;
    }
    td {
      text-align: end;
    }
  `,
  imports: [SvgIconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomBasicLocationHoursAccordionComponent extends LocationHoursBase {}
