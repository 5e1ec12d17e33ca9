import { Component, input, linkedSignal } from '@angular/core';
import { IonPicker } from '@ionic/angular/ion-picker';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { modalCloser } from '../shell/modal-closer';

/** A dialog with a wheel. Closes with the index of the selected option, or with `undefined`. */
@Component({
  selector: 'app-wheel-picker',
  templateUrl: './wheel-picker.component.html',
  styleUrl: './wheel-picker.component.css',
  imports: [IonPicker, IonPickerColumn, IonPickerColumnOption],
})
export class WheelPickerComponent {
  readonly options = input<string[]>([]);
  readonly selected = input(0);
  readonly position = linkedSignal(() => this.selected());

  readonly close = modalCloser();
}
