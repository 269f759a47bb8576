/*
 * Takes three figures from one visit to the editor, each step needing the one before: the page
 * must be drawn before a section can be opened, and the section's form must be open before a key
 * can go into its heading.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The site that `addLargeSite` made: until its first page shows, its first section's form, and a key in there. */
export const measureSiteEditor = (browser, url, siteId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/brand/10/websites/${siteId}`, { waitUntil: "commit" });
    const shown = await drawn(page, "Section 40");
    const section = await page.getByRole("button", { name: "Text", exact: true }).first().evaluate(openSection);
    return { shown, section, key: await page.getByLabel("Heading", { exact: true }).evaluate(typeKey) };
  });

const openSection = (name) =>
  window.timeUntilDrawn(
    () => name.click(),
    () => document.querySelector("[name='fields.heading']"),
  );

/**
 * The letter in the field is not enough: the clock runs on until no submit button in the side
 * panel is disabled, so the form's answer to the key counts too.
 */
const typeKey = (field) =>
  window.timeUntilDrawn(
    () => {
      field.focus();
      document.execCommand("insertText", false, "x");
    },
    () => field.value.includes("x") && !document.querySelector("aside [type=submit]:disabled"),
  );
