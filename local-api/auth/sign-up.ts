/*
 * Takes a newcomer from an address to an account and on to a brand with a team. A code goes to the
 * address, the account is made once that code is spent, and the signed-in user can then create a
 * brand and invite others to it. The currencies table decides both which countries are offered and
 * which are accepted.
 */
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { createBrand } from "../brands/brands.ts";
import { sendInvitations } from "../brands/team.ts";
import { freeSlugOf } from "../names.ts";
import { brandFor } from "../rights.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { table } from "../table.ts";
import { type Role } from "../teams.ts";
import type { BrandRow, UserRow, World } from "../world.ts";
import { checkNewAccount, checkNewAddress, createAccount, findAccount, type NewAccount } from "./accounts.ts";
import { CODE_MINUTES, sendCode, spendCode } from "../outside/messages.ts";

/** The countries that brands are paid out in, with their currencies. */
const currencies: Record<string, string | undefined> = {
  ...Object.fromEntries(["at", "be", "de", "es", "fi", "fr", "ie", "it", "nl", "pt"].map((code) => [code, "EUR"])),
  au: "AUD",
  ca: "CAD",
  dk: "DKK",
  gb: "GBP",
  in: "INR",
  jp: "JPY",
  mx: "MXN",
  no: "NOK",
  nz: "NZD",
  se: "SEK",
  us: "USD",
};

const signupConfigs = table<{ id: string; signupAuthCodeEnabled: boolean }>();

/** Tests switch the e-mailed codes off here. */
function signupConfigOf(world: World) {
  const rows = signupConfigs(world);
  // The row is made on first use, with the codes switched on; later calls find it under the same
  // id.
  return rows.find("1") ?? rows.add({ id: "1", signupAuthCodeEnabled: true });
}

type BrandDetails = Record<string, string | undefined>;

/**
 * Checks the details, then creates the brand for the user. The country code may come in either
 * case: "DE" becomes "de" and brings EUR, while "ch" has no entry and is refused.
 */
export function createOwnBrand(world: World, user: UserRow, details: BrandDetails): BrandRow {
  const { displayName = "", legalEntity, address, city, state, zip, countryCode = "" } = details;
  const code = countryCode.toLowerCase();
  const slug = freeSlugOf(
    displayName,
    "brand",
    (wanted) => world.brands.all((brand) => brand.slug === wanted).length > 0,
  );
  // Names that differ only in case count as the same, so "lantern hall" clashes with "Lantern
  // Hall".
  const isTaken = world.brands.all((brand) => brand.displayName.toLowerCase() === displayName.toLowerCase()).length > 0;
  // A false value means that the field is fine. A name of nothing but spaces gives "Required",
  // whether or not it is taken, and a problem with the country is shown at the address.
  refuseFields({
    displayName: displayName.trim() ? isTaken && "Another brand has this name. Please choose another." : "Required",
    address: !currencies[code] && "We can't pay out to this country yet.",
  });
  // Britain is stored as "uk" but looked up as "gb": a countryCode of "GB" gives the country "uk"
  // and the currency "GBP".
  return createBrand(world, user, {
    displayName,
    slug,
    legalEntity,
    addressLine1: address,
    city,
    state,
    zip,
    country: code === "gb" ? "uk" : code,
    currency: currencies[code],
    imageURL: null,
  });
}

export function addSignUpRoutes({ app, world }: Api): void {
  app.get("/api/signup/config", (c) => c.json({ data: toResource("signup_config", signupConfigOf(world)) }));

  app.get("/api/countries", (c) => {
    // The runtime's own locale data supplies the names, so a country added to currencies needs no
    // name here: "de" comes out as Germany.
    const names = new Intl.DisplayNames("en", { type: "region" });
    return c.json({ data: Object.keys(currencies).map((code) => ({ code, name: names.of(code.toUpperCase()) })) });
  });

  app.post("/api/signup/request-dashboard-access", async (c) => {
    if (!findAccount(world, (await readAttributes<NewAccount>(c)).email))
      throw new Refusal(422, "There is no account with this address");
    return c.json({ success: true });
  });

  app.post("/api/signup/new-customer/request-code", async (c) => {
    const { email = "" } = await readAttributes<NewAccount>(c);
    // Comes before the sending, so an address that is refused gets no code.
    checkNewAddress(world, email);
    sendCode(world, email, "Confirm your email address");
    return c.json({ data: { attributes: { codeSent: true, resendAfter: 30, expiresIn: CODE_MINUTES * 60 } } });
  });

  app.post("/api/signup/new-customer", async (c) => {
    const account = await readAttributes<NewAccount & { verification_code?: string }>(c);
    // Checked before the code is spent, so a refused field doesn't cost the user the code.
    checkNewAccount(world, account);
    // A function, so that no code is spent while the setting is off.
    const isConfirmed = () => spendCode(world, account.email ?? "", account.verification_code);
    if (signupConfigOf(world).signupAuthCodeEnabled && !isConfirmed())
      refuseFields({ verification_code: "This code did not work. Enter the newest code, then try again." });
    const { id, email } = createAccount(world, account);
    return c.json({ data: { type: "customer", id, attributes: { email } } });
  });

  app.put("/api/signup/update-customer", (c) => c.json({ data: { type: "customer", id: userOf(c, world).id } }));

  app.post("/api/signup/new-brand", async (c) => {
    const details = await readAttributes<BrandDetails>(c);
    // Creation is handed over as a function, so oncePerRequestKey can decide whether it runs. Run
    // twice for one request, it would refuse the second time, because the first brand has taken
    // the name.
    const { id, displayName } = oncePerRequestKey(c, world, () => createOwnBrand(world, userOf(c, world), details));
    return c.json({ data: { type: "organization", id, attributes: { displayName } } });
  });

  app.post("/api/signup/team-invitation", async (c) => {
    // Here attributes is a list with one entry for each person invited, and the brand's id stands
    // beside it.
    const { data } = await c.req.json<{ data: { brandId: number; attributes: { email: string; role: Role }[] } }>();
    sendInvitations(c, "brand", brandFor(c, "brand.view", String(data.brandId)).id, data.attributes);
    return c.json({ success: true });
  });

  for (const step of ["check", "update"])
    app.post(`/api/brands/referrals/${step}`, (c) => c.json({ data: { valid: !!c.req.query("token") } }));
}
