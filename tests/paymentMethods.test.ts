/*
 * Onboards a brand for payments through the browser while the server's world stays within reach of
 * the test. A brand is put straight into that world, its payments page is opened, and the stored
 * methods are compared with what the page shows. The onboarding tests break off once before they
 * finish, so they also show that a half-done method is taken up again. The last test needs no
 * session and looks at a link alone.
 */
import { expect, test } from "vitest";
import { methodsOf } from "../local-api/banking/payment-methods/methods.ts";
import { createBrand } from "../local-api/brands/brands.ts";
import { lastMessageTo } from "../local-api/outside/messages.ts";
import { USERS } from "../local-api/seed.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

async function openNewBrand(slug: string) {
  const { world } = dashboard.server;
  const values = { displayName: "Side Room", slug, country: "uk", currency: "GBP", imageURL: null };
  const { id } = createBrand(world, world.users.find(USERS.owner.id)!, values);
  const page = await dashboard.openSignedIn(`/brand/${id}/payments`);
  // Without exact, "Continue" would also match "Continue set-up", as Playwright otherwise accepts
  // part of a name.
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  return { world, id, page, press };
}

test("a new brand onboards in the dialog at the second go, and Stripe's email opens its finances", async () => {
  const { world, id, page, press } = await openNewBrand("embedded");
  // A frame locator is resolved anew at each use, so this one serves both goes of the dialog and
  // the page opened from the email.
  const stripe = page.frameLocator("iframe[title=Stripe]");
  await press("Add payment method");
  await page.getByLabel("Nickname").fill("Door takings");
  await press("Continue");
  await stripe.getByRole("button", { name: "Save for later" }).click();
  await page.getByText("Door takings").waitFor();

  // No nickname is typed this time. The array below must match in length too, so the second go has
  // to finish the first method and not add another.
  await press("Add payment method");
  await press("Continue");
  await stripe.getByRole("button", { name: "Agree and submit" }).click();
  await page.getByText("Default", { exact: true }).waitFor();
  expect(methodsOf(world, id)).toMatchObject([{ nickname: "Door takings", is_eligible: true }]);

  await page.goto(dashboard.server.url + lastMessageTo(world, USERS.owner.email)!.link!.path);
  await stripe.getByText("Balance by event").waitFor();
  expect(page.url()).toBe(`${dashboard.server.url}/brand/${id}/payments`);
  expect(dashboard.problems).toEqual([]);
});

test("hosted onboarding says that it was cancelled, is resumed, and returns with its notice once", async () => {
  const { world, id, page, press } = await openNewBrand("hosted");
  await press("Add payment method");
  await page.getByText("Stripe (classic)").click();
  await page.getByLabel("Nickname").fill("Bar");
  await press("Continue");
  await press("Decline");
  // A wait on a locator that matches several elements throws, hence first().
  await page.getByText("You left before your Stripe account was connected.").first().waitFor();
  await page.getByText("Bar", { exact: true }).waitFor();
  await press("Continue set-up");
  await press("Allow");
  await page.getByText("Your Stripe account is connected.").first().waitFor();
  // The whole address is compared, so a query parameter left over from the return would fail here.
  expect(page.url()).toBe(`${dashboard.server.url}/brand/${id}/payments`);
  expect(methodsOf(world, id)).toMatchObject([{ is_default: true }]);
});

test("signed out, the return page hands the desktop application its answer", async () => {
  const page = await dashboard.open("/brand/10/stripe-connect-complete?source=desktop&stripe_connect=cancelled");
  // The link keeps the path and the answer but drops source=desktop, and the path's leading slash
  // becomes part of the scheme's "//".
  expect(await page.getByRole("link", { name: "Open the app" }).getAttribute("href")).toBe(
    "ze-rariravo://brand/10/stripe-connect-complete?stripe_connect=cancelled",
  );
});
