import { ownPicturesOnly } from "./outside-pictures";

const MOST_ROUNDS = 9;
const write = (page: Document) => `<!doctype html>${page.documentElement.outerHTML}`;

/**
 * A page from outside as its frame will read it, behind a head whose first element may be a policy. What a page holds
 * can come out as another element when it is written and read again, so this goes on until there is nothing to take out.
 */
export function toFramePage(html: string, head: string, clean: (page: Document) => void): string {
  let text = `<!doctype html>${head}${html}`;
  for (let round = 0; round < MOST_ROUNDS; round += 1) {
    const page = new DOMParser().parseFromString(text, "text/html");
    const found = write(page);
    const policy = head && page.head.firstElementChild;
    for (const element of page.querySelectorAll("script, base, meta[http-equiv]"))
      if (element !== policy) element.remove();
    clean(page);
    const left = write(page);
    if (round && left === found) return text;
    text = left;
  }
  return "";
}

/** What reaches its site before a policy can stop it. */
const CONNECTS = "iframe, frame, link:not([rel=stylesheet])";

/** An email with its links opening beside the dashboard, and without a way to turn into another page. */
export const toPreview = (html: string, showsAllPictures = false): string =>
  toFramePage(html, showsAllPictures ? "" : ownPicturesOnly(), (page) => {
    for (const element of page.querySelectorAll(showsAllPictures ? "template" : `template, ${CONNECTS}`))
      element.remove();
    for (const link of page.querySelectorAll("a, area")) {
      if (!/^(https?|mailto|tel):/i.test(link.getAttribute("href")?.trim() ?? "")) link.removeAttribute("href");
      link.setAttribute("target", "_blank");
      link.setAttribute("rel", "noopener noreferrer");
    }
  });
