import { Component, input, linkedSignal } from '@angular/core';
import { IonPicker } from '@ionic/angular/ion-picker';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { modalCloser } from '../shell/modal-closer';

/** A wheel in a sheet. Closes with the position of the chosen text, or without an answer. */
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
