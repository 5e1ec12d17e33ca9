import { Disclaimer } from '../models/disclaimers.model';

/** A word of a disclaimer that becomes a link. */
export interface DisclaimerLinkReplacement {
  token: string;
  /** The URL. */
  replacementValue: string;
  /** The link's text, if not `token`. */
  altText?: string;
}

/** The disclaimer's picture as HTML; empty if there is none. */
export function getImageTag({ images }: Disclaimer, imagepath = ''): string {
  const image = images?.find(({ groupname }) => groupname === 'desktop-disclaimer');
  if (!image) return '';
  return markup('img', {
    class: 'disclaimer-icon',
    src: image.url ?? imagepath + image.filename,
    alt: image.description ?? '',
  }).outerHTML;
}

/** Replaces each `code` in the visible text by the picture. */
export function replaceCode(html: string, code: string, picture: string): string {
  return rewrite(html, (node) => {
    const parts = node.data.split(code);
    if (parts.length < 2 || !picture) return false;
    node.replaceWith(...parts.flatMap((part, index) => (index ? [fragment(picture).content, part] : [part])));
    return false;
  });
}

/** Turns the first `token` into a link, unless the text already has the same link. */
export function replaceLink(html: string, token: string, address: string, target: string, text = token): string {
  const link = markup('a', { href: address, target });
  link.textContent = text;
  if (fragment(html).innerHTML.includes(link.outerHTML)) return html;
  return rewrite(html, (node) => {
    const at = node.data.indexOf(token);
    if (at < 0) return false;
    node.replaceWith(node.data.slice(0, at), link, node.data.slice(at + token.length));
    return true;
  });
}

/** Calls `step` for each text node, not for tags, until it returns `true`. */
function rewrite(html: string, step: (node: Text) => boolean): string {
  const template = fragment(html);
  const walker = document.createTreeWalker(template.content, NodeFilter.SHOW_TEXT);
  const nodes: Text[] = [];
  while (walker.nextNode()) nodes.push(walker.currentNode as Text);
  nodes.some(step);
  return template.innerHTML;
}

/** A `template` element neither runs scripts nor loads images. */
function fragment(html: string): HTMLTemplateElement {
  const template = document.createElement('template');
  template.innerHTML = html;
  return template;
}

function markup(tag: string, attributes: Record<string, string>): HTMLElement {
  const element = fragment('').content.ownerDocument.createElement(tag);
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, value);
  return element;
}
