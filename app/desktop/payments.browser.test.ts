/*
 * Takes a signed-in tab through Stripe's embedded screens and then its hosted onboarding, refused
 * once and allowed once. Each answer is posted to the address that the shell gave the browser, and
 * the address that the redirects end at becomes the link that a second start of the application
 * hands over.
 */
import { expect, test } from "vitest";
import { press } from "../../tests/ticketsPage.ts";
import { signIn, startShell, until } from "./test-shell";

test("Stripe's screens open in a tab, and its hosted onboarding comes back from the system's browser", async () => {
  const shell = await startShell();
  const tab = await shell.tab();
  const { page } = tab;
  await signIn(tab);
  await page.goto(new URL("/brand/10/payments", page.url()).href);
  await page.getByRole("button", { name: "View" }).first().click();
  await page.frameLocator("iframe[title=Stripe]").getByText("Balance by event").waitFor();
  await press(page.getByRole("dialog"), "Close");

  /** Answers on Stripe's page, and hands the application the link that the return page would. */
  async function answerInBrowser(choice: string) {
    // Taking the address off the queue makes the second round wait for its own, not for the one
    // already answered.
    const consent = await until(() => new URL(shell.desk.opened.shift() ?? ""));
    const back = new URL((await fetch(consent, { method: "POST", body: new URLSearchParams({ choice }) })).url);
    expect(back.searchParams.get("source")).toBe("desktop");
    back.searchParams.delete("source");
    shell.runtime.app.emit("second-instance", {}, ["program", `ze-rariravo:/${back.pathname}${back.search}`]);
  }

  await press(page, "Add payment method");
  await page.getByText("Stripe (classic)").click();
  await press(page, "Continue");
  await answerInBrowser("fail");
  await page.getByText("We couldn't connect your Stripe account.").waitFor();
  await page.getByRole("link", { name: "Manage payment methods" }).click();
  await press(page, "Continue set-up");
  await answerInBrowser("allow");
  await page.getByText("Stripe account has been successfully connected.").waitFor();
});
