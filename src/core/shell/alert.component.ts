import { NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { AlertModalBase } from './alert-modal.base';
import { CmsDataDirective } from './cms-data.directive';
import { SendsDirective } from './sends.directive';
import { SvgIconComponent } from './svg-icon.component';

/** The default alert dialog, for brands without their own. */
@Component({
  selector: 'app-alert',
  templateUrl: './alert.component.html',
  styleUrl: './alert.component.css',
  imports: [CmsDataDirective, NgTemplateOutlet, ReactiveFormsModule, SendsDirective, SvgIconComponent],
})
export class AlertComponent extends AlertModalBase {}
