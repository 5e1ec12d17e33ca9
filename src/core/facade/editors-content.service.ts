import { Injectable, inject } from '@angular/core';
import { GorvelCMSService } from '../api/gorvel-cms.service';
import { CmsContent } from '../models/cms-content.model';
import { Notice } from './alerts';
import { isScheduled } from './content-schedule';

/** The editors' content for the app, ready to be shown. */
@Injectable({ providedIn: 'root' })
export class EditorsContent {
  private readonly cms = inject(GorvelCMSService);

  /** Returns the welcome message if it is active and scheduled for now. */
  async welcome(): Promise<Notice | undefined> {
    const content = await this.cms.getCMSModal(CmsContent.MODAL);
    if (content?.isActive !== true || !isScheduled(content)) return undefined;
    return {
      title: content.title1 || ' Rewards member? Don’t forget to sign in.',
      text: content.body || 'Not a  Rewards member? Sign up now to earn FREE stuff!',
      button: content.cta1Label || content.cta1Alt,
    };
  }

  /** Returns the picture for a page. `page` must be in lower case. */
  async image(page: string): Promise<Partial<CmsContent> | undefined> {
    const { content } = await this.cms.getContentImageCMS();
    return content.find((entry) => (entry as { page?: string }).page?.toLowerCase() === page);
  }
}
