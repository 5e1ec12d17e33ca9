import { inject } from '@angular/core';
import { askGuest, tellGuest } from '../../../core/facade/alerts';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { texts } from '../../../core/i18n/texts';
import { BasketProduct } from '../../../core/models/basket-product.model';
import { Basket } from '../../../core/models/basket.model';
import { Menu } from '../../../core/models/menu.model';
import { OloReward } from '../../../core/models/olo-reward.model';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { DiscountAddedEvent } from '../../../core/state/event.models';
import { AppRefusal } from '../../../core/util/app-refusal';
import { connectionHelp } from '../../../core/util/connection-help';
import { RefusalNumber, orderingFailure } from '../../../core/util/ordering-failure';
import { price } from '../../../core/util/price';
import { ErrorWordingService } from '../../facade/error-wording.service';
import { PendingOfferService } from '../pending-offer.service';
import type { CustomBagComponent } from './custom-bag.component';
import { OfferService } from './offer.service';

/** Adds the items that a reward needs, then applies it. If it is refused, removes the items or asks the member. */
export class RewardRedemption {
  private readonly actions = inject(AppStateActions);
  private readonly state = inject(AppStateSelectors).now;
  private readonly events = inject(EventStateActions);
  private readonly offers = inject(OfferService);
  private readonly pending = inject(PendingOfferService);
  private readonly wording = inject(ErrorWordingService);
  private readonly text = texts();

  constructor(private readonly page: CustomBagComponent) {}

  /** Applies the pending offer, if it isn't applied yet. `reward` is `undefined` if the member can't use the offer. */
  async redeemPending(reward: OloReward | undefined, options: { hasChosen: boolean }): Promise<void> {
    if (!reward) this.tellNotApplied();
    else if (this.page.rewardIsApplied(reward)) this.pending.end();
    else await this.redeem(reward, options);
  }

  /** `hasChosen`: the member returns with the items that they have chosen for the reward. */
  async redeem(reward: OloReward, { hasChosen = false } = {}): Promise<void> {
    const { coupon, appliedrewards } = this.state().basket ?? {};
    // An order can have only one discount. The member must remove the old one first.
    if (coupon || appliedrewards?.length) return this.tellNoRoom(coupon ? 'apply_reward' : 'remove_reward');
    const { menu } = this.requireMenuAndBasket();
    try {
      await (hasChosen ? this.applyWithChosenItems(reward) : this.prepareAndApply(reward));
    } catch (failure) {
      const { basket } = this.state();
      const items = basket && !this.page.rewardIsApplied(reward) ? this.offers.linesAddedFor(reward, menu, basket) : [];
      if (!items.length) {
        this.pending.end();
        throw failure;
      }
      void this.askToRemoveLines(items, failure);
    }
  }

  /** Adds the reward's items, then applies it. While the member chooses items, it stays pending. */
  private async prepareAndApply(reward: OloReward): Promise<void> {
    const { menu, basket } = this.requireMenuAndBasket();
    this.pending.markAttempt(reward.externalreference);
    if (await this.offers.proceedProductByOffer(reward, menu, basket)) await this.applyWithItems(reward, basket);
  }

  /**
   * Adds the items that need no choice, then applies the reward. If the bag lacks the chosen items, for example after
   * an old link, the member chooses again.
   */
  private async applyWithChosenItems(reward: OloReward): Promise<void> {
    const { menu, basket } = this.requireMenuAndBasket();
    if (!basket.isFilled()) return this.prepareAndApply(reward);
    if (!(await this.offers.addRemainingItems(reward, menu, basket))) return;
    try {
      await this.applyWithItems(reward, basket);
    } catch (failure) {
      if (orderingFailure(failure).num !== RefusalNumber.RewardLacksItems) throw failure;
      await this.prepareAndApply(reward);
    }
  }

  private requireMenuAndBasket(): { menu: Menu; basket: Basket } {
    const [menu, { basket }] = [this.page.selectedMenu(), this.state()];
    if (!menu || !basket) throw new Error(`We can't read the menu right now. ${connectionHelp()}`);
    return { menu, basket };
  }

  /** Applies the reward. If it isn't applied, removes the lines added since `before`, which would cost full price. */
  private async applyWithItems(reward: OloReward, { products: before }: Basket): Promise<void> {
    try {
      await this.apply(reward);
    } catch (failure) {
      if (this.page.rewardIsApplied(reward)) throw failure;
      const added = () => {
        const lines = this.state().basket?.products ?? [];
        return lines.filter(({ id }) => !before.some((line) => line.id === id));
      };
      try {
        await this.removeLines(added());
      } catch {
        // If some lines can't be removed, show the member their price.
        const left = added();
        if (left.length) return void this.askToRemoveLines(left, failure);
      }
      throw failure;
    }
  }

  private async apply(reward: OloReward): Promise<void> {
    try {
      await this.actions.applyReward(reward);
      await this.actions.validateBasket();
    } catch (failure) {
      if (!this.page.rewardIsApplied(reward)) throw failure;
      if (this.wording.isAboutOffer(failure)) return this.removeRefusedReward(reward, failure);
      // Other problems of the basket, such as a closed kitchen, are shown after a tap on Checkout.
    }
    if (!this.page.rewardIsApplied(reward)) throw new AppRefusal({ num: RefusalNumber.RewardNotValid });
    this.pending.end();
    this.events.discountAdded(new DiscountAddedEvent({}));
    this.page.rewards.showToast();
  }

  /** Removes the reward, because the basket can't be ordered with it. Throws `refusal`, or why the reward stays. */
  private async removeRefusedReward(reward: OloReward, refusal: unknown): Promise<never> {
    try {
      await this.page.removeReward(reward);
    } catch (failure) {
      if (this.page.rewardIsApplied(reward)) throw failure;
    }
    throw refusal;
  }

  /** Asks before removing the items, because the member may want them without the offer. */
  private async askToRemoveLines(items: BasketProduct[], refusal: unknown): Promise<void> {
    this.pending.end();
    const { num, message } = orderingFailure(refusal);
    const names = items.map(({ name }) => name).join(' and ');
    const cost = price(items.reduce((sum, { totalcost }) => sum + totalcost, 0));
    const isUnwanted = await askGuest(this.actions, {
      title: 'Oops!',
      text: `${this.wording.getErrorMessage(num, message)} Without the offer you pay ${cost} for ${names}.`,
      button: 'Remove',
      closeButton: 'Keep',
    });
    if (isUnwanted) await this.page.rewards.change(() => this.removeLines(items));
  }

  private async removeLines(lines: BasketProduct[]): Promise<void> {
    for (const line of lines) await this.actions.deleteFromBasket(line);
  }

  private tellNoRoom(words: 'apply_reward' | 'remove_reward'): void {
    this.pending.end();
    void tellGuest(this.actions, {
      title: this.text(`Alert_Action.${words}.title`),
      text: this.text(`Alert_Action.${words}.description`),
      button: this.text('Common.Labels.Ok'),
      hasCloseButton: words === 'remove_reward',
    });
  }

  private tellNotApplied(): void {
    this.pending.end();
    void tellGuest(this.actions, {
      title: 'Oops!',
      text: "This reward or offer can't be used for this order. It was not applied.",
      button: this.text('Common.Labels.Okay'),
    });
  }
}
