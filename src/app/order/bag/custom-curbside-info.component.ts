import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { CurbsideInfoBase } from '../../../core/bag/curbside-info.base';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { SendsDirective } from '../../../core/shell/sends.directive';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CloseButtonComponent } from '../../shared/close-button.component';
import { FieldComponent } from '../../shared/field.component';

/** The form for the details of the guest's car. */
@Component({
  selector: 'app-custom-curbside-info',
  templateUrl: './custom-curbside-info.component.html',
  styles: 'form { display: contents; } app-field { text-align: start; }',
  imports: [ReactiveFormsModule, BusyDirective, CloseButtonComponent, FieldComponent, SendsDirective, SvgIconComponent],
})
export class CustomCurbsideInfoComponent extends CurbsideInfoBase {}
