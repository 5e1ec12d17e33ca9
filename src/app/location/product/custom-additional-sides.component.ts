import { Component, ElementRef, Injector, afterNextRender, inject, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AdditionalSidesModalBase } from '../../../core/product/additional-sides-modal.base';
import { hasHalves } from '../../../core/product/limit-note';
import { ModifierFormGroup, OptionFormGroup } from '../../../core/product/product-form-groups';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { CustomCheckboxCardDefaultComponent } from '../../shared/checkbox-cards/custom-checkbox-card-default.component';
import { CustomCheckboxCardPdpComponent } from '../../shared/checkbox-cards/custom-checkbox-card-pdp.component';
import { CustomPdpService } from './custom-pdp.service';
import { NestedSubLabelPipe } from './nested-sub-label.pipe';
import { OptionGroupHeaderComponent } from './option-group-header.component';

/** The modal for the options of a group, or for those inside an option. */
@Component({
  selector: 'app-custom-additional-sides',
  templateUrl: './custom-additional-sides.component.html',
  styleUrl: './custom-additional-sides.component.css',
  imports: [
    CustomCheckboxCardDefaultComponent,
    CustomCheckboxCardPdpComponent,
    NestedSubLabelPipe,
    OptionGroupHeaderComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
})
export class CustomAdditionalSidesComponent extends AdditionalSidesModalBase {
  protected readonly hasHalves = hasHalves;
  protected readonly texts = inject(CustomPdpService);
  private readonly injector = inject(Injector);
  private readonly heading = viewChild.required<ElementRef<HTMLElement>>('heading');
  /** The card that opened each nested slide. */
  private readonly openers: (HTMLElement | null)[] = [];

  /** The visible groups of each slide. */
  protected get slides(): ModifierFormGroup[][] {
    return [this.data(), ...this.nestedSlides().map(({ copy }) => copy)].map(groupsOf);
  }

  protected get title(): string {
    return (this.nestedSlides().at(-1)?.source ?? this.baseData()).title;
  }

  override handleNextSlide(option: OptionFormGroup): void {
    const opener = document.activeElement as HTMLElement | null;
    super.handleNextSlide(option);
    if (this.nestedSlides().length === this.openers.length) return;
    this.openers.push(opener);
    this.focusNext(() => this.heading().nativeElement);
  }

  override sliderGoBack(): void {
    super.sliderGoBack();
    const opener = this.openers.pop();
    this.focusNext(() => opener);
  }

  /** Sets the focus, because the previous slide had it. */
  private focusNext(target: () => HTMLElement | null | undefined): void {
    afterNextRender(() => target()?.focus(), { injector: this.injector });
  }
}

function groupsOf(control: ModifierFormGroup | OptionFormGroup): ModifierFormGroup[] {
  const groups = control instanceof ModifierFormGroup ? [control] : control.controls.modifiers.controls;
  return groups.filter(({ value }) => !value.hidden);
}
