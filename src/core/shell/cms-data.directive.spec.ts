/*
 * Checks what the directive does with an editor's HTML: which markup survives, and who opens a
 * link. `show` renders the HTML with a fake router and fake dialogs, and its `click` tells whether
 * the browser would have followed the link.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { CmsDataDirective } from './cms-data.directive';
import { ModalController } from './modal-controller.adapter';

@Component({ template: '<p [cmsData]="html()"></p>', imports: [CmsDataDirective] })
class HostComponent {
  readonly html = signal('');
}

function show(html: string) {
  const router = { navigateByUrl: vi.fn() };
  // Rejects as if no dialog were open. The directive must catch this and still navigate.
  const modals = { dismiss: vi.fn().mockRejectedValue('no overlay') };
  const providers = [
    { provide: Router, useValue: router },
    { provide: ModalController, useValue: modals },
  ];
  TestBed.configureTestingModule({ providers });
  const page = TestBed.createComponent(HostComponent);
  page.componentInstance.html.set(html);
  page.detectChanges();
  const host = page.nativeElement.querySelector('p') as HTMLElement;
  const click = () => {
    const event = new MouseEvent('click', { bubbles: true, cancelable: true });
    // Don't leave the test page.
    page.nativeElement.addEventListener('click', (late: Event) => {
      // The page contains the directive's element, so the bubbling click arrives here after the
      // directive had its chance to prevent it. The variable is declared further down, but is set
      // before the click is sent.
      followed = !late.defaultPrevented;
      late.preventDefault();
    });
    let followed = false;
    // Clicks the text inside the link, not the link itself, so the directive has to search upwards
    // for the `a`.
    host.querySelector('b')!.dispatchEvent(event);
    return followed;
  };
  return { host, click, router, modals };
}

test('shows links and plain markup, but no scripts', () => {
  const { host } = show(
    '<a href="/faq" onclick="steal()">Help</a><img src="x" onerror="steal()"><script>steal()</script>',
  );
  expect(host.innerHTML).toBe('<a href="/faq">Help</a><img src="x">');
});

test.each(['/order/bag#top', 'order/menu/main-street?category=burgers'])('opens %s in the app', (href) => {
  const { click, router, modals } = show(`<a href="${href}"><b>Go</b></a>`);
  expect(click()).toBe(false);
  expect(modals.dismiss).toHaveBeenCalledOnce();
  expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith(href);
});

test.each(['https://example.com/a', '//example.com', 'mailto:a@example.com', 'tel:+19375550101'])(
  'lets the browser open %s',
  (href) => {
    const { click, router } = show(`<a href="${href}"><b>Go</b></a>`);
    expect(click()).toBe(true);
    expect(router.navigateByUrl).not.toHaveBeenCalled();
  },
);
