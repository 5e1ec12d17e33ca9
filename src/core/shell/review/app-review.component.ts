/*
 * Adds the template, styles and imports to the shared review logic; the slides' order, the answers
 * and the sending come from the base class. `AppReview` loads it with a dynamic import, and only
 * when it is about to ask.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { AbstractControl, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '../busy.directive';
import { SendsDirective } from '../sends.directive';
import { SlidesComponent } from '../slides.component';
import { SvgIconComponent } from '../svg-icon.component';
import { AppReviewModalBase } from './app-review-modal.base';

/** The default review dialog, for brands without their own. */
@Component({
  selector: 'app-app-review',
  templateUrl: './app-review.component.html',
  styleUrl: './app-review.component.css',
  imports: [
    BusyDirective,
    NgTemplateOutlet,
    ReactiveFormsModule,
    SendsDirective,
    SlidesComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class AppReviewComponent extends AppReviewModalBase {
  /**
   * Both must be true, so an empty required field that nobody has edited doesn't count as wrong
   * yet.
   */
  protected isWrong({ dirty, invalid }: AbstractControl): boolean {
    return dirty && invalid;
  }
}
