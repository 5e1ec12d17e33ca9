import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { CurbsideInfoBase } from '../../../core/bag/curbside-info.base';
import { BusyDirective } from '../../../core/shell/busy.directive';
import { FormErrorComponent } from '../../../core/shell/form-error.component';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';

/** The form about the car to which the order is brought. */
@Component({
  selector: 'app-custom-curbside-info',
  templateUrl: './custom-curbside-info.component.html',
  styles: 'form { display: contents; } .help--error, .field { text-align: start; }',
  imports: [ReactiveFormsModule, BusyDirective, FormErrorComponent, SvgIconComponent],
})
export class CustomCurbsideInfoComponent extends CurbsideInfoBase {}
