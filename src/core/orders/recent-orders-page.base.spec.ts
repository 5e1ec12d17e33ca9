import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeWith, member } from '../facade/facade-fixture';
import { SeoService } from '../shell/seo.service';
import { SlidesComponent } from '../shell/slides.component';
import { RecentOrdersPageBase } from './recent-orders-page.base';

/** A page of a brand with tabs. */
@Component({
  template: `
    <app-slides (slideChange)="slideChanged()">
      <section></section>
      <section></section>
    </app-slides>
  `,
  imports: [SlidesComponent],
})
class TabbedPageComponent extends RecentOrdersPageBase {
  protected override getStartingTab(): string {
    return 'favorites';
  }
}

test('the dashboard opens its starting tab, is marked as seen, and closes after the sign-out', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: { snapshot: { data: { isDashboard: true } } } },
      { provide: SeoService, useValue: { addSeoData: () => undefined } },
    ],
  });
  const { dispatch, now } = facadeWith({ recent: [], favoriteOrders: [] });
  dispatch('AUTHENTICATE', member());
  const left = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  const fixture = TestBed.createComponent(TabbedPageComponent);
  const page = fixture.componentInstance;
  await fixture.whenStable();
  page.ionViewWillEnter();
  page.ionViewDidEnter();
  expect([page.currentTab()?.id, now().authentication?.dashboardseen]).toEqual(['favorites', true]);
  page.onTabChange('recent');
  expect(page.currentTab()?.id).toBe('favorites');

  expect(left).not.toHaveBeenCalled();
  dispatch('AUTHENTICATE', null);
  expect(left).toHaveBeenCalledWith('/');
});
