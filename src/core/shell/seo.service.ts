import { DOCUMENT, Injectable, inject } from '@angular/core';
import { Meta, Title } from '@angular/platform-browser';
import { ActivatedRoute, Router } from '@angular/router';
import { EventStateActions } from '../state/event-state-actions.service';
import { PageViewedEvent } from '../state/event.models';

/** A page's data for search engines, if its texts depend on loaded data. */
export interface PageMetaData {
  title: string;
  description: string;
  keywords: string;
  robots: string;
}

/** Updates the document's title and meta elements for the current page. */
@Injectable({ providedIn: 'root' })
export class SeoService {
  private readonly meta = inject(Meta);
  private readonly title = inject(Title);
  private readonly router = inject(Router);
  private readonly events = inject(EventStateActions);
  private readonly document = inject(DOCUMENT);

  /** Uses `title` and `metatags` of the route's data. */
  addSeoData(route: ActivatedRoute | null | undefined, sendPageView = true): void {
    const data = route?.snapshot.data;
    if (data) this.describe(data['title'] ?? '', data['metatags'] ?? {}, sendPageView);
  }

  setCustomMetaData({ title, description, keywords, robots }: PageMetaData, sendPageView = true): void {
    this.describe(title, { description, keywords, robots }, sendPageView);
  }

  /** Updates the URL for shared links. */
  updateOpenGraphData(): void {
    this.meta.updateTag({ property: 'og:url', content: this.document.location.href });
  }

  /** Tells external tools that the first page has set its meta data. */
  setPageLoaded(): void {
    if (this.document.getElementById('page-loaded')) return;
    const marker = this.document.createElement('div');
    marker.id = 'page-loaded';
    marker.style.display = 'none';
    this.document.body.append(marker);
  }

  removeMetaData(): void {
    for (const name of ['description', 'keywords', 'robots']) this.meta.removeTag(`name="${name}"`);
  }

  private describe(title: string, metatags: Record<string, string>, sendPageView: boolean): void {
    this.title.setTitle(title);
    this.removeMetaData();
    for (const [name, content] of Object.entries(metatags)) this.meta.addTag({ name, content });
    if (sendPageView) this.events.pageViewed(new PageViewedEvent({ url: this.router.url, title }));
    this.setPageLoaded();
  }
}
