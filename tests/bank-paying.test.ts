/*
 * Drives payments in the browser and compares what the page shows with the local API's own state.
 * The payment test abandons the security check once, then passes it, and reads the ledger and the
 * downloaded PDF; the batch test checks that a filled amount survives beside a second payment.
 */
import { readFile } from "node:fs/promises";
import { PDFDocument } from "pdf-lib";
import { expect, test } from "vitest";
import { balanceOf, movementsOf } from "../local-api/banking/ledger.ts";
import { lastMessageTo } from "../local-api/outside/messages.ts";
import { USERS } from "../local-api/seed.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("£250 is paid through the security check, and the balance, the ledger and the letter agree", async () => {
  const { world } = dashboard.server;
  // The ledger counts in pence: the 250 typed below must lower this figure by 25,000.
  const held = balanceOf(world, "10", "GBP");
  const page = await dashboard.openSignedIn("/brand/10/banking/transfers");
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await press("Pay someone");
  await page.getByRole("combobox", { name: /^Recipient/ }).click();
  await page.getByRole("option", { name: /Brightwire/ }).click();
  await page.getByRole("textbox", { name: /^Amount/ }).fill("250");
  await page.getByRole("textbox", { name: /^Reference/ }).fill("Invoice 42");
  await page.getByRole("textbox", { name: /^What it's for/ }).fill("Sound hire");
  await press("Review payment");

  await press("Send payment");
  const check = page.getByRole("dialog", { name: "Authenticate to continue" });
  await check.getByText("£250.00").waitFor();
  await check.getByRole("button", { name: /close/i }).first().click();
  await check.waitFor({ state: "hidden" });
  // Closing the check must leave the money where it was, so the payment may not be booked before
  // the code is verified.
  expect(balanceOf(world, "10", "GBP")).toBe(held);

  await press("Send payment");
  const code = page.getByLabel("Security code");
  await code.waitFor();
  // The code is read from the local API's messages after the field has appeared, as the code is
  // sent by then.
  await code.fill(lastMessageTo(world, USERS.owner.email)?.code ?? "");
  await press("Verify");
  await page.getByRole("dialog", { name: "Payment details" }).waitFor();
  expect(movementsOf(world, "10").at(-1)).toMatchObject({ amount: -25_000, balanceAfter: held - 25_000 });

  // The wait for the download starts together with the click. Started after it, the wait could
  // miss a fast download and run into its timeout.
  const [download] = await Promise.all([page.waitForEvent("download"), press("Download payment confirmation")]);
  const letter = await PDFDocument.load(new Uint8Array(await readFile(await download.path())));
  expect(letter.getTitle()).toBe("Payment of 250.00 GBP to Brightwire Sound & Light");
}, 90_000);

test("what the assistant writes at one go into another payment of a batch stays", async () => {
  const page = await dashboard.openSignedIn("/brand/10/banking/payment-batches/new");
  await page.getByRole("button", { name: "Add another payment" }).click();
  const first = page.getByRole("textbox", { name: /^Amount/ }).first();
  // fill sets the whole value in one input event, unlike typing key by key, and here the target is
  // not the payment added last.
  await first.fill("120");
  expect(await first.inputValue()).toBe("120");
});
