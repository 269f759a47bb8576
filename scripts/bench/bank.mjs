/*
 * Uploads a batch of 100 payments, opens one for editing and times a single keystroke until the
 * batch total has changed with it.
 */
import { signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

const PAYMENTS = ["recipient,amount,currency", ...Array(100).fill("Nadia Rahman,10,GBP")].join("\n");

/** One key in an amount of a full batch, until the total shows it. */
export const measureBatch = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    const press = (name) => page.getByRole("button", { name, exact: true }).click();
    await signIn(page, url);
    await page.goto(`${url}/brand/10/banking/payment-batches/new`);
    await press("Upload a spreadsheet");
    const file = { name: "crew.csv", mimeType: "text/csv", buffer: Buffer.from(PAYMENTS) };
    await page.getByRole("dialog").locator("input[type=file]").setInputFiles(file);
    await press("Add 100 payments");
    await press("Edit payment 50");
    const amount = page.getByRole("textbox", { name: /^Amount/ });
    await amount.fill("10");
    return { key: await amount.evaluate(typeZero) };
  });

/**
 * Runs in the page. The typed zero turns the amount of 10 into 100, so the total goes from 100 ×
 * 10 = 1,000.00 to 99 × 10 + 100 = 1,090.00.
 */
const typeZero = () =>
  window.timeUntilDrawn(
    () => document.execCommand("insertText", false, "0"),
    () => document.querySelector("[data-walkthrough=vault-batch-builder-totals]").textContent.includes("1,090.00"),
  );
