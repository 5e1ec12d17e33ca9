import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SlidesComponent } from '../../core/shell/slides.component';
import { screenOf } from '../../core/util/screen-fixture';
import { PagerComponent } from './pager.component';

@Component({
  template: `
    <app-slides #slides>
      @for (dish of dishes(); track dish) {
        <p>{{ dish }}</p>
      }
    </app-slides>
    <app-pager label="Dish" [slides]="slides" [round]="round()" />
  `,
  imports: [PagerComponent, SlidesComponent],
})
class PageComponent {
  readonly dishes = signal(['Soup', 'Salad', 'Shake']);
  readonly round = signal(false);
}

describe('PagerComponent', () => {
  function setUp() {
    const fixture = TestBed.createComponent(PageComponent);
    const { control, element, tap, settle } = screenOf(fixture);
    const dots = () => [...element.querySelectorAll('.dots > *')].map((dot) => dot.getAttribute('aria-current'));
    return { page: fixture.componentInstance, control, dots, element, tap, settle };
  }

  test('moves from slide to slide, and an arrow keeps the focus at the end', async () => {
    const { page, control, dots, element, tap, settle } = setUp();
    expect(control('Previous Dish').ariaDisabled).toBe('true');
    control('Next Dish').focus();
    await tap('Next Dish');
    await tap('Next Dish');
    await tap('Next Dish');
    expect(dots()).toEqual(['false', 'false', 'true']);
    expect(control('Next Dish').ariaDisabled).toBe('true');
    expect(document.activeElement).toBe(control('Next Dish'));

    page.dishes.set(['Soup']);
    await settle();
    expect(element.querySelector('button')).toBeNull();
  });

  test('continues with the first slide after the last if `round` is set', async () => {
    const { page, dots, tap, settle } = setUp();
    page.round.set(true);
    await settle();
    await tap('Previous Dish');
    expect(dots()).toEqual(['false', 'false', 'true']);
    await tap('Next Dish');
    expect(dots()).toEqual(['true', 'false', 'false']);
  });
});
