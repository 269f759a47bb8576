import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** A long list that is drawn once it shows `first`, and then searched for `wanted`, which lies beyond its first page. */
export const measureSearch = (browser, url, { path, first, wanted }) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(url + path, { waitUntil: "commit" });
    return { shown: await drawn(page, first), search: await page.evaluate(search, wanted) };
  });

function search(text) {
  const main = document.querySelector("main");
  const type = () => {
    main.querySelector("input[type=search]").focus();
    document.execCommand("insertText", false, text);
  };
  return window.timeUntilDrawn(type, () => main.textContent.includes(text));
}
