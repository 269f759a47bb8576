/*
 * Opens the banking overview with the security check switched on for reads, and passes it with the
 * code from the owner's last message.
 */
import { expect, test } from "vitest";
import { checkReadsToo } from "../../local-api/banking/security.ts";
import { lastMessageTo } from "../../local-api/outside/messages.ts";
import { USERS } from "../../local-api/seed.ts";
import { press } from "../../tests/ticketsPage.ts";
import { signIn, startShell } from "./test-shell";

test("the bank's security check is passed in a tab, and only then are the balances shown", async () => {
  const shell = await startShell();
  const { world } = shell.server;
  const tab = await shell.tab();
  const { page } = tab;
  await signIn(tab);
  checkReadsToo(world);
  await page.goto(new URL("/brand/10/banking/overview", page.url()).href);
  const code = page.getByLabel("Security code");
  await code.waitFor();
  // count() doesn't wait, so it has to follow the wait for the code field; on a page still
  // loading, zero would prove nothing.
  expect(await page.getByText("Available in GBP").count()).toBe(0);
  await code.fill(lastMessageTo(world, USERS.owner.email)?.code ?? "");
  await press(page, "Verify");
  await page.getByText("Available in GBP").waitFor();
});
