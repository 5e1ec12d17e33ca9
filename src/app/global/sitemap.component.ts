import { Component } from '@angular/core';
import { GlobalMenuBase } from '../../core/menu/global-menu.base';

/** An address for crawlers. It shows nothing: the menu is in the store when it has loaded. */
@Component({ selector: 'app-sitemap', template: '' })
export class SitemapComponent extends GlobalMenuBase {}
