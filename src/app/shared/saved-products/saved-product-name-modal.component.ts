/*
 * A form with a single text control: it starts with the name passed in by the opener, and either
 * button handler ends the modal through the same closer, with or without a result.
 */
import { Component, ElementRef, OnInit, input, viewChild } from '@angular/core';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { modalCloser } from '../../../core/shell/modal-closer';
import { SendsDirective } from '../../../core/shell/sends.directive';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CloseButtonComponent } from '../close-button.component';
import { FieldComponent } from '../field.component';

/** Asks for the name of a saved item. Closes with `{ name }`, or with `undefined` after a cancel. */
@Component({
  selector: 'app-saved-product-name-modal',
  templateUrl: './saved-product-name-modal.component.html',
  styles: '.panel > .icon { color: var(--color-action); } app-field { min-height: 5.125rem; }',
  imports: [CloseButtonComponent, FieldComponent, ReactiveFormsModule, SendsDirective, SvgIconComponent],
})
export class SavedProductNameModalComponent implements OnInit {
  readonly name = input('');
  readonly nameControl = new FormControl('', { nonNullable: true, validators: Validators.required });

  private readonly close = modalCloser();
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  ngOnInit(): void {
    // The input has no passed value yet when the control is constructed, so it is copied here.
    this.nameControl.setValue(this.name());
  }

  ionViewDidEnter(): void {
    // Selected only once the modal has opened, so that typing replaces the suggested name.
    this.field().nativeElement.select();
  }

  save(): Promise<void> {
    // For an empty name, `saveProduct` in the service stops without saving, just as after a
    // cancel.
    return this.close({ name: this.nameControl.value });
  }

  cancel(): Promise<void> {
    return this.close();
  }
}
