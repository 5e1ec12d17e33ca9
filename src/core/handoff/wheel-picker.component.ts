import { Component, computed, input, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonPicker } from '@ionic/angular/ion-picker';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { from } from 'rxjs';
import { modalCloser } from '../shell/modal-closer';

/** A dialog with a wheel. Closes with the index of the selected option, or with `undefined`. */
@Component({
  selector: 'app-wheel-picker',
  templateUrl: './wheel-picker.component.html',
  styleUrl: './wheel-picker.component.css',
  imports: [IonPicker, IonPickerColumn, IonPickerColumnOption],
})
export class WheelPickerComponent {
  /** The wheel's name for screen readers. */
  readonly label = input.required<string>();
  readonly options = input<string[]>([]);
  readonly selected = input(0);
  readonly position = linkedSignal(() => this.selected());
  /** The length of the longest option, in characters. */
  protected readonly longest = computed(() => Math.max(...this.options().map((text) => text.length)));

  /** Whether Ionic has created the wheel. It would ignore an earlier label. */
  protected readonly isCreated = toSignal(from(customElements.whenDefined('ion-picker-column')));

  readonly close = modalCloser();
}
