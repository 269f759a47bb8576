/*
 * Walks a browser along the ways an organiser can come to an account and a brand: from the welcome
 * page, an advert, an event begun as a guest, a venue's claim or a set-up link. The pages are
 * filled in as a person would do it, and the outcome is then checked in the server's own world.
 * The account form is split over two helpers, startSignUp and finishAccount, which must run in
 * this order on the same page, so that a test can reload between them. Most tests end by asserting
 * that the dashboard noted no problems.
 */
import type { Page } from "playwright-core";
import { expect, test, vi } from "vitest";
import { methodsOf } from "../local-api/banking/payment-methods/methods.ts";
import { advertisingConsents, arriveFromAdvert, pixelCalls } from "../local-api/outside/acquisition.ts";
import { lastMessageTo } from "../local-api/outside/messages.ts";
import { offerVenueClaim, prepareOrganiserSetup } from "../local-api/auth/organiser-setup.ts";
import { press, signInThroughForm, useDashboard } from "./dashboard.ts";
import { typeDate } from "./event-form.ts";

// These roads cross many pages.
vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();

/**
 * Reads the server's records rather than the page, so a check on it proves what was stored. With
 * no brand of exactly this name it gives undefined, hence the ?. or ! where its id is taken.
 */
const brandNamed = (name: string) => dashboard.server.world.brands.all((brand) => brand.displayName === name)[0];

/**
 * Stops after the last name and leaves the passwords empty, so that callers can reload here and
 * see what the form keeps. The pattern for the checkbox accepts both organise and organize.
 */
async function startSignUp(page: Page, email: string): Promise<void> {
  await page.getByLabel(/I organi[sz]e events/).check();
  await page.getByLabel("Email").fill(email);
  await press(page, "Continue");
  await page.getByLabel("First name").fill("Robin");
  await page.getByLabel("Last name").fill("Hale");
}

/**
 * Goes on where startSignUp stopped. The Code field is awaited before the message is looked up,
 * because pressing the button doesn't yet mean that the code has been sent. Without a message an
 * empty code is filled in, so the failure shows in a later step and not as an error here.
 */
async function finishAccount(page: Page, email: string): Promise<void> {
  await page.getByLabel("Password", { exact: true }).fill("open sesame");
  await page.getByLabel("Confirm password").fill("open sesame");
  await press(page, "Create account");
  await page.getByLabel("Code").waitFor();
  await page.getByLabel("Code").fill(lastMessageTo(dashboard.server.world, email)?.code ?? "");
  await press(page, "Continue");
}

test("from nothing to the first brand, with a team and a bank account", async () => {
  const email = "robin@halehouse.example";
  const welcome = await dashboard.open("/welcome?r=friend&utm_source=flyer");
  // The link opens a page of its own, so the wait has to be registered before the click or the
  // event could be missed. The sign-up goes on in that new page.
  const [page] = await Promise.all([
    welcome.context().waitForEvent("page"),
    welcome.getByRole("link", { name: /Sign up as an organi[sz]er/ }).click(),
  ]);
  await startSignUp(page, email);
  // Typed only to see what becomes of it: after the reload the last name must be back, while
  // localStorage must not contain the password. finishAccount then types it again.
  await page.getByLabel("Password", { exact: true }).fill("open sesame");
  await page.reload();
  expect(await page.getByLabel("Last name").inputValue()).toBe("Hale");
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain("sesame");
  await finishAccount(page, email);

  await page.getByLabel("Brand name").fill("Lantern Hall");
  await page.getByLabel("Legal entity").fill("Hale House Ltd");
  await press(page, "Create brand");
  await page.getByText("Please choose your address from the list").waitFor();
  // The postcode has no field yet, and comes with the address.
  expect(await page.getByRole("alert").allTextContents()).toEqual([]);
  // Typed key by key, so that the suggestions are asked for as they would be for a person. Until
  // an option is chosen the field must keep exactly what was typed; the choice then also brings
  // the postcode.
  await page.getByLabel("Address").pressSequentially("Gas Ferry");
  expect(await page.getByLabel("Address").inputValue()).toBe("Gas Ferry");
  await page.getByRole("option", { name: "Harbourside Warehouse" }).click();
  expect(await page.getByLabel("Zip/postal code").inputValue()).toBe("BS1 6UN");
  await press(page, "Create brand");
  // The name Lantern Hall is already in use, so the form stays open. Only the name is changed
  // before the second press, which means the other fields must have kept their values.
  await page.getByText("Another brand has this name").waitFor();
  await page.getByLabel("Brand name").fill("Hale House");
  // Both waits start before the press, as the requests may leave at once. The token friend is the
  // r of the welcome link and flyer its utm_source, so both must have outlived the new page, the
  // reload and the code.
  const [created, referred] = await Promise.all([
    page.waitForRequest("**/signup/new-brand"),
    page.waitForRequest("**/referrals/update?token=friend"),
    press(page, "Create brand"),
  ]);
  expect(created.postDataJSON().data.attributes).toMatchObject({ countryCode: "gb", utm_source: "flyer" });
  expect(referred.postDataJSON().data.attributes.brand_id).toBe(brandNamed("Hale House")?.id);

  await page.getByRole("link", { name: "Invite your team" }).click();
  await page.getByLabel("Email Addresses").fill("kit@halehouse.example");
  await page.keyboard.press("Enter");
  await press(page, "Send Invite");
  // Enter has turned the typed address into an entry with a role field of its own. Without a role
  // the invitation isn't sent; the choice of Administrator then turns up as admin in the message's
  // subject.
  await page.getByText("Required").waitFor();
  await page.getByLabel("Role of kit@halehouse.example").click();
  await page.getByRole("option", { name: "Administrator" }).click();
  await press(page, "Send Invite");
  await page.getByText("Your invitations are on their way").waitFor();
  expect(lastMessageTo(dashboard.server.world, "kit@halehouse.example")?.subject).toBe("Join Hale House as admin");

  await page.getByLabel("By bank transfer").check();
  await page.getByLabel("Sort Code").fill("20-00-00");
  await page.getByLabel("Account Number").fill("55779911");
  await press(page, "Save and finish");
  await page.waitForURL(`${dashboard.server.url}/`);
  // What is stored differs from what was entered: the request said gb and the brand holds uk, and
  // 20-00-00 has lost its hyphens.
  expect(brandNamed("Hale House")).toMatchObject({ country: "uk", city: "Bristol", sortCode: "200000" });
  expect(dashboard.problems).toEqual([]);
});

test("a visitor from an advert is credited to it, and each pixel hears of the brand once; with Do Not Track nothing loads", async () => {
  const { world, url } = dashboard.server;
  const email = "noor@kiln.example";
  const page = await dashboard.open(`${arriveFromAdvert(world)}&r=friend`);
  await page.getByLabel("Email").waitFor();
  // Just ks_ref and r may remain in the address. The click id is looked for in localStorage
  // instead, with a poll because it may be written after the form has appeared.
  expect(page.url()).toBe(`${url}/registration?ks_ref=partner-7&r=friend`);
  await expect.poll(() => page.evaluate(() => localStorage.ksrAcquisitionAttribution)).toContain("click-1");
  await startSignUp(page, email);
  // From here on the consent is the stored reference's.
  await page.reload();
  await finishAccount(page, email);
  await page.getByLabel("Brand name").fill("The Kiln");
  await page.getByLabel("Legal entity").fill("Kiln Ltd");
  await page.getByLabel("Address").pressSequentially("Gas Ferry");
  await page.getByRole("option", { name: "Harbourside Warehouse" }).click();
  const [created] = await Promise.all([page.waitForRequest("**/signup/new-brand"), press(page, "Create brand")]);
  // The ks_ref of the address comes back as irclickid in a header, whereas the campaign, the click
  // id and the consent's reference travel in the body.
  expect(created.headers()["additional-cookies"]).toBe("irclickid=partner-7");
  expect(created.postDataJSON().data.attributes).toMatchObject({
    utm_campaign: "spring",
    gclid: "click-1",
    advertisingConsentReference: advertisingConsents(world).all()[0]?.reference,
  });
  await page.getByLabel("By bank transfer").waitFor();
  // Finds calls by an event's name inside them. Matching against an array also compares its
  // length, so two calls for the same event, or none, don't pass.
  const heard = (name: string) => pixelCalls(world).all(({ call }) => call.includes(name));
  await expect
    .poll(() => [...heard("CustomerCreatedBrandSuccessfully"), ...heard("registration_completed")])
    .toMatchObject([{ pixel: "meta" }, { pixel: "openai" }]);

  const context = await dashboard.browser.newContext();
  // An init script runs before the page's own scripts, so they find Do Not Track set from the
  // start. The new context shares no storage with the first visitor.
  await context.addInitScript(() => Object.defineProperty(navigator, "doNotTrack", { value: "1" }));
  const requests: string[] = [];
  // Attached before the page opens, so that its earliest requests are recorded too.
  context.on("request", (request) => void requests.push(request.url()));
  const untracked = await dashboard.open(arriveFromAdvert(world), { context });
  await startSignUp(untracked, "nobody@kiln.example");
  // The first visitor's consent must stay as it was, and the second must be recorded as revoked.
  // Only once that has happened are the requests examined, since an empty list would prove little
  // before.
  await expect.poll(() => advertisingConsents(world).all()).toMatchObject([{ isRevoked: false }, { isRevoked: true }]);
  expect(requests.filter((address) => /_outside\/advertising|validate/.test(address))).toEqual([]);
  expect(await untracked.evaluate(() => JSON.stringify([localStorage, sessionStorage, history.state]))).not.toContain(
    "click-1",
  );
  expect(dashboard.problems).toEqual([]);
});

test("an event that a visitor starts outlives a reload and signing up, and arrives whole in the wizard", async () => {
  const email = "sam@cellar.example";
  const page = await dashboard.open("/start?template=concert");
  // A label may match several fields, and Playwright refuses to read from more than one, so the
  // first is taken.
  const value = (label: string) => page.getByLabel(label).first().inputValue();
  await page.getByLabel("Event Name", { exact: true }).fill("Cellar jazz");
  await typeDate(page.getByLabel("Start Date"), "14 Mar 2099");
  await page.getByLabel("Find a venue").pressSequentially("Gas Ferry");
  await page.getByRole("option", { name: "Harbourside Warehouse" }).click();
  await page.getByLabel("Price (GBP)").first().fill("12.50");
  // Reloading before this appears could lose the last change and make the test fail by chance.
  await page.getByText("Saved", { exact: true }).waitFor();
  await page.reload();
  // The field may show the date in another form than it was typed in. So only the year is checked
  // here, and the text as shown is kept for comparison with the wizard after sign-up.
  const start = await value("Start Date");
  expect([start, await value("Price (GBP)")]).toEqual([expect.stringContaining("2099"), "12.50"]);
  // Changed after the last wait for Saved and left at once through the link, so this name reaches
  // the tickets step only if leaving the page keeps a fresh change.
  await page.getByLabel("Ticket name").first().fill("Night owls");
  await page.getByRole("link", { name: "Continue with a new account" }).click();

  await startSignUp(page, email);
  await finishAccount(page, email);
  await page.getByLabel("Brand name").fill("The Cellar");
  await page.getByLabel("Legal entity").fill("Cellar Ltd");
  await page.getByLabel("Address").pressSequentially("Gas Ferry");
  await page.getByRole("option", { name: "Harbourside Warehouse" }).click();
  await press(page, "Create brand");
  await page.getByLabel("By bank transfer").check();
  await page.getByLabel("Sort Code").fill("20-00-00");
  await page.getByLabel("Account Number").fill("55779911");
  await press(page, "Save and finish");

  expect(await page.getByLabel("Event Name", { exact: true }).inputValue()).toBe("Cellar jazz");
  expect([await value("Start Date"), await value("Venue name")]).toEqual([start, "Harbourside Warehouse"]);
  // Relies on the wizard's address already having a query, to which the step is added so that the
  // same event opens at its tickets.
  await page.goto(`${page.url()}&step=tickets`);
  await page.getByRole("listitem").filter({ hasText: "Night owls" }).getByText("£12.50").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a further brand, with an address by hand, connects to the payout provider at the second try", async () => {
  const page = await dashboard.openSignedIn("/brand/new");
  await page.getByLabel("Brand name").fill("Side Room");
  await page.getByLabel("Legal entity").fill("Side Room GmbH");
  await page.getByLabel("Address").fill("Unbekannter Weg 1");
  await press(page, "Enter it by hand");
  await page.getByLabel("Zip/postal code").fill("10115");
  // Nothing entered before the reload is typed again, so it has to survive: the brand is later
  // found by its name and must carry the same address line.
  await page.reload();
  await page.getByLabel("Country").fill("Germ");
  await page.getByRole("option", { name: "Germany" }).click();
  await press(page, "Create brand");

  // Gives the window that the button opens, with the wait started before the press. It is used
  // twice, first to decline and then to allow.
  const connect = async () => (await Promise.all([page.waitForEvent("popup"), press(page, "Connect Stripe")]))[0];
  const cancelled = await connect();
  // The popup closes as a result of this click, so its closing is awaited from before it, and
  // noWaitAfter keeps the click from waiting on a page that is going away.
  await Promise.all([
    cancelled.waitForEvent("close"),
    cancelled.getByRole("button", { name: "Decline" }).click({ noWaitAfter: true }),
  ]);
  await page.getByRole("alert").getByText("You left before your Stripe account was connected.").waitFor();
  await (await connect()).getByRole("button", { name: "Allow" }).click({ noWaitAfter: true });
  await press(page, "Finish");
  await page.waitForURL(`${dashboard.server.url}/`);
  // No currency is entered in the steps above, yet the brand must end up with EUR.
  expect(brandNamed("Side Room")).toMatchObject({
    addressLine1: "Unbekannter Weg 1",
    currency: "EUR",
  });
  // Exactly one method, and it is the default: the declined attempt must not have left another
  // behind.
  expect(methodsOf(dashboard.server.world, brandNamed("Side Room")!.id)).toMatchObject([{ is_default: true }]);
  expect(dashboard.problems).toEqual([]);
});

test("a venue's claim leaves the address and is exchanged once, and never for a signed-in visitor", async () => {
  const link = offerVenueClaim(dashboard.server.world, "door@cellar.example", "The Cellar Bar");
  // This visit has to come first. The claim works once, so if it were used up for the signed-in
  // visitor, the next page couldn't announce the venue.
  const signedIn = await dashboard.openSignedIn(link);
  await signedIn.getByText("You are already signed in").waitFor();

  const page = await dashboard.open(link);
  await page.getByText("The Cellar Bar is now yours to manage").waitFor();
  expect(page.url()).toBe(`${dashboard.server.url}/welcome`);

  const late = await dashboard.open(link);
  await late.getByRole("heading", { name: "Welcome to Kestrune" }).waitFor();
  // Counted only after the heading is there; earlier, zero might just mean that the page hadn't
  // loaded.
  expect(await late.getByRole("main").getByRole("status").count()).toBe(0);
  expect(dashboard.problems).toEqual([]);
});

test("starting an event first leads from the welcome page to the guest's editor", async () => {
  const page = await dashboard.open("/welcome?next=/events");
  await page.locator("a[href^='/start']").click();
  await page.getByLabel("Event Name", { exact: true }).waitFor();
  const onwards = page.getByRole("link", { name: "Continue with a new account" });
  // Checks only that a next address is carried along; the test that begins at /start follows the
  // same link through sign-up.
  expect(await onwards.getAttribute("href")).toMatch(/^\/registration\?next=/);
});

test("a set-up link opened under another account leads through sign-up to its event and payout", async () => {
  const email = "wren@saltmarsh.example";
  const page = await dashboard.openSignedIn(prepareOrganiserSetup(dashboard.server.world, email, "Saltmarsh"));
  await page.getByText("This set-up belongs to another account").waitFor();
  expect(page.url()).not.toContain("#");
  await press(page, "Use another account");
  // Without the configuration the page learns only from the platform's refusal that it wants a code.
  await page.route("**/signup/config", (route) => route.abort());
  await startSignUp(page, email);
  await finishAccount(page, email);

  await press(page, "Move this event to my account");
  await page.getByText("This event is now in your account").waitFor();
  await press(page, "Continue");
  await page.getByText("Your account is ready").waitFor();
  expect(page.url()).toMatch(/\/payout$/);
  // Drops the session cookies but leaves the local storage. Signing in with the password from
  // finishAccount has to lead back to the set-up, where the payout can be put off.
  await page.context().clearCookies();
  await page.getByRole("link", { name: "Sign in" }).click();
  await signInThroughForm(page, email, "open sesame");
  await press(page, "Continue");
  await page.getByRole("link", { name: "I'll do this later" }).click();
  await page.getByText("Saltmarsh: First Night").first().waitFor();
  expect(dashboard.problems).toEqual([]);
});
