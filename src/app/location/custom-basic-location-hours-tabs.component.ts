import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocationHoursBase } from '../../core/locations/location-hours.base';

/** The opening hours in tabs. */
@Component({
  selector: 'app-custom-basic-location-hours-tabs',
  template: `
    <div class="tabs" role="group" aria-label="hours-tab">
      @for (section of sections(); track section.tab) {
        <button
          type="button"
          [id]="section.tab"
          [class.active]="section.tab === currentTab()"
          [attr.aria-pressed]="section.tab === currentTab()"
          (click)="onHandoffChange(section.tab)"
        >
          {{ section.label | translate }} Hours
        </button>
      }
    </div>
    <dl>
      @for (row of hours(); track row.day) {
        <div>
          <dt>{{ row.day }}:</dt>
          <dd>{{ row.hours }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
    }
    .tabs {
      overflow-x: auto;

      & > * {
        padding-inline: 0.5rem;
      }
    }
    dl {
      margin-top: var(--space-2);

      & > div {
        display: flex;
        justify-content: space-between;
      }
    }
    dt {
      font-weight: 600;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CustomBasicLocationHoursTabsComponent extends LocationHoursBase {
  protected readonly hours = computed(() => this.sections().find(({ tab }) => tab === this.currentTab())?.hours ?? []);
}
