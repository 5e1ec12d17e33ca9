import { Injectable, inject } from '@angular/core';
import { CmsContent, StateSummary } from '../models/cms-content.model';
import { Restaurant } from '../models/restaurant.model';
import { CoreEnvironment } from '../settings/core-environment';
import { CacheOptions, path, PlatformClient } from './platform-client.service';

/** A city of the restaurant directory, with its restaurants, but without their menus. */
export interface CityInfo {
  name: string;
  restaurants: Restaurant[];
}

/** A city in the summary of its state. */
interface CitySummary {
  name: string;
  datauri?: string;
}

export interface ContentList {
  content: Partial<CmsContent>[];
}

interface TippingOption {
  key: number;
  isDefault?: boolean;
  isCustom?: boolean;
}

interface TippingOptions {
  success: boolean;
  data?: { pickup: TippingOption[]; delivery: TippingOption[] };
}

/** Loads the editors' content, such as pages and alerts, and the directory of states and cities. */
@Injectable({ providedIn: 'root' })
export class GorvelCMSService {
  private readonly platform = inject(PlatformClient);

  getCMSModal(ref: string): Promise<CmsContent | undefined> {
    return this.entry('ContentModal', ref);
  }

  getModalPopupCMS(): Promise<ContentList> {
    return this.platform.send('get', `${contentUrl('ContentModalPopup')}/list`);
  }

  getContentImageCMS(): Promise<ContentList> {
    return this.platform.send('get', `${contentUrl('ContentImage')}/list`, { query: [['showAll', 'true']] });
  }

  /** Returns the states and provinces that have restaurants, with their names. */
  async getStates(): Promise<StateSummary[]> {
    const names: Record<string, string> = { ...CoreEnvironment.states, ...CoreEnvironment.provinces };
    const answer = await this.platform.send<{ data: { name: string }[] }>('get', summaryUrl());
    return answer.data.map((state) => new StateSummary({ ...state, displayName: names[state.name] }));
  }

  /** `datauri` comes from the city's summary. */
  getCityInfo(datauri: string): Promise<CityInfo | undefined> {
    const cache: CacheOptions = { seconds: 600, builder: 'locationExtra' };
    return this.platform.send('get', CoreEnvironment.apiBaseUrl + datauri, { cache });
  }

  getCMSVendorTips(vendor: number | string): Promise<TippingOptions> {
    const url = CoreEnvironment.apiBaseUrl + path`/${vendor}/tipping-options`;
    return this.platform.send('get', url, { cache: { seconds: 600 } });
  }

  private entry(type: string, ref: string): Promise<CmsContent> {
    const cache: CacheOptions = { seconds: 600, builder: 'cmsData' };
    return this.platform.send('get', contentUrl(type) + path`/ref/${ref}`, { cache });
  }

  // For other brands.
  getCMSContent(ref: string): Promise<CmsContent> {
    return this.entry('ContentPage', ref);
  }

  getCMSContentCard(ref: string): Promise<CmsContent> {
    return this.entry('ContentCard', ref);
  }

  getHomepageBannerCMS(): Promise<CmsContent> {
    return this.entry('ContentBanner', 'Homepage-banner');
  }

  getCountries(): Promise<unknown> {
    return this.platform.send('get', `${CoreEnvironment.apiBaseUrl}/countries`);
  }

  async getCities(state: string): Promise<{ name: string; cities: CitySummary[] } | undefined> {
    const [first] = await this.platform.send<{ name: string; cities: CitySummary[] }[]>(
      'get',
      summaryUrl() + path`/cities/${state}`,
    );
    return first;
  }

  getCMSDefaultTips(): Promise<TippingOptions> {
    const url = `${CoreEnvironment.apiBaseUrl}/tipping-options/default`;
    return this.platform.send('get', url, { cache: { seconds: 600 } });
  }
}

/** The names of content types begin with the brand's. */
export function contentUrl(type: string): string {
  return `${CoreEnvironment.apiBaseUrl}/content/type/${CoreEnvironment.gorvelCMSClient}${type}`;
}

function summaryUrl(): string {
  return `${CoreEnvironment.apiBaseUrl}/extras/restaurant/summary/state`;
}
