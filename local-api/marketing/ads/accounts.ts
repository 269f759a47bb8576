/*
 * Connects a brand's ad accounts to the advertising networks and serves their settings. Networks
 * with "oauth" go through a consent page, and those with "api_key" send a token; both end in
 * connect, which keeps one account per brand and network. Meta takes a detour: consent only issues
 * a short-lived pass, the pending accounts are listed against it, and selecting one spends the
 * pass and connects.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { MINUTE } from "../../clock.ts";
import { askToConnect, CONNECT_RESULTS } from "../../outside/connect.ts";
import { searchIn } from "../../paging.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { convert } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { adAccounts, ADS, hasPixel, networkOf, NETWORKS } from "./records.ts";

/** Lets an account be chosen, for a while after Meta's consent page. */
const passes = table<{ id: string; brandId: string }>();

/**
 * The select route accepts only status 1, so the third entry is there to be refused. Its empty
 * name is also what a client has to cope with when listing.
 */
const META_ACCOUNTS = [
  { external_account_id: "act_482100", account_name: "Main ad account", account_status: 1 },
  { external_account_id: "act_482177", account_name: "Festival season", account_status: 1 },
  { external_account_id: "act_310552", account_name: "", account_status: 2 },
];

/**
 * Keys that look like integers come out of Object.entries in ascending order, so France (2250)
 * leads the countries however they are written below. A value looks like
 * "geoTargetConstants/2826".
 */
const optionsOf = (kind: string, names: Record<number, string>) =>
  Object.entries(names).map(([code, label]) => ({ value: `${kind}/${code}`, label }));
/**
 * The keys double as the names of the settings that Google requires, as the networks route reads
 * them from here.
 */
const OPTIONS = {
  geo_target_constants: optionsOf("geoTargetConstants", {
    2826: "United Kingdom",
    2840: "United States",
    2250: "France",
    2276: "Germany",
    2392: "Japan",
    1006886: "London",
    1006912: "Manchester",
  }),
  language_constant: optionsOf("languageConstants", {
    1000: "English",
    1001: "German",
    1002: "French",
    1005: "Japanese",
  }),
};

export function addAdAccountRoutes(api: Api): void {
  const { app, world } = api;
  const path = `/api/${ADS}`;

  // Connecting again overwrites the name, external id and status of the known account and clears
  // its last error. Its settings and settings_version are not among the values, so they survive.
  function connect(brandId: string, network: string, name: string, external_account_id: string) {
    const now = world.now().toISOString();
    const values = { name, external_account_id, status: "connected", last_error: null, last_synced_at: now } as const;
    const [known] = adAccounts(world).all((row) => row.brandId === brandId && row.network === network);
    if (known) return Object.assign(known, values);
    return adAccounts(world).create({ ...values, brandId, network, settings_version: 1 });
  }

  // The expiry runs on the world's clock, so moving that clock forward also ends the pass.
  function issuePass(brandId: string): string {
    const { id } = passes(world).add({ id: crypto.randomUUID(), brandId });
    world.clock.after(15 * MINUTE, () => passes(world).remove(id));
    return id;
  }

  // An unknown or expired pass finds no row, and undefined never equals a brand id, so it gets the
  // same 404 as a pass issued to another brand.
  function choicesOf(brandId: string, selection?: string) {
    if (passes(world).find(selection)?.brandId !== brandId) throw new Refusal(404, "This choice has expired");
    return META_ACCOUNTS;
  }

  app.get(`${path}/networks`, (c) => {
    brandFor(c, "brand.marketing");
    const data = NETWORKS.map(({ network, display_name, auth_type, floor }) => ({
      network,
      display_name,
      auth_type,
      account_settings: { required: network === "google" ? Object.keys(OPTIONS) : [] },
      daily_floors: Object.fromEntries(["USD", "GBP", "EUR", "JPY"].map((to) => [to, convert(floor, "USD", to)])),
    }));
    return c.json({ data });
  });

  app.post(`${path}/networks/:network/authorize`, (c) => {
    const [brand, network] = [brandFor(c, "brand.marketing"), c.req.param("network")];
    if (networkOf(network)?.auth_type !== "oauth") throw new Refusal(422, "This network has no sign-in");
    const authorize_url = askToConnect(c, {
      question: `Let the dashboard run ads in your ${networkOf(network)?.display_name} account?`,
      // Runs once the consent page is answered. For Meta nothing is connected yet: the address
      // carries the pass instead. Other networks connect at once, with a made-up id such as
      // "552110" for brand 10, and any other choice only leads back with its result.
      answer(choice) {
        const back = `/brand/${brand.id}/ads/accounts?${network}=`;
        if (choice === "allow" && network === "meta")
          return `${back}choose_account&meta_selection=${issuePass(brand.id)}`;
        if (choice === "allow") connect(brand.id, network, brand.displayName, `5521${brand.id}`);
        return back + CONNECT_RESULTS[choice];
      },
    });
    return c.json({ data: { authorize_url } });
  });

  app.post(`${path}/networks/:network/connect`, async (c) => {
    const [brand, network] = [brandFor(c, "brand.marketing"), c.req.param("network")];
    if (networkOf(network)?.auth_type !== "api_key") throw new Refusal(422, "This network is connected by signing in");
    const sent = await readAttributes<Record<string, string | undefined>>(c);
    // An entry that is false raises no complaint. A missing token counts as an empty text, so it
    // fails the length test as well.
    refuseFields({
      external_account_id: !sent.external_account_id && "Required",
      access_token: String(sent.access_token ?? "").length < 10 && "The network didn't accept this token",
    });
    return c.json({ data: connect(brand.id, network, sent.name ?? "", sent.external_account_id!) });
  });

  app.get(`${path}/pending-accounts`, (c) =>
    c.json({ data: choicesOf(brandFor(c, "brand.marketing").id, c.req.query("selection")) }),
  );

  app.post(`${path}/pending-accounts/select`, async (c) => {
    const brand = brandFor(c, "brand.marketing");
    const sent = await readAttributes<{ selection: string; external_account_id: string }>(c);
    // choicesOf throws before the search if the pass is no longer good, so an expired choice is
    // reported as such and not as an inactive account.
    const chosen = choicesOf(brand.id, sent.selection).find(
      (one) => one.external_account_id === sent.external_account_id,
    );
    // An id that isn't on the list leaves chosen undefined and is refused here too.
    if (chosen?.account_status !== 1) throw new Refusal(422, "This ad account isn't active. Choose another.");
    // The pass is spent only after an account has been accepted, so someone who picked an inactive
    // one can choose again with the same pass.
    passes(world).remove(sent.selection!);
    return c.json({ data: connect(brand.id, "meta", chosen.account_name, chosen.external_account_id) });
  });

  // Only listing is offered, because accounts come into being through connect.
  const accounts = addResource(api, {
    path: `${ADS}/accounts`,
    table: adAccounts,
    may: "brand.marketing",
    only: ["list"],
    version: "settings_version",
  });

  // An empty list of places counts as missing, just like no list at all.
  accounts.addAction("settings", (_, { sent, user }) => {
    const { geo_target_constants, language_constant } = sent as {
      geo_target_constants: string[];
      language_constant: string;
    };
    refuseFields({
      geo_target_constants: !geo_target_constants?.length && "Required",
      language_constant: !language_constant && "Required",
    });
    return {
      settings: { geo_target_constants, language_constant },
      settings_updated_at: world.now().toISOString(),
      settings_updated_by_customer_id: Number(user.id),
    };
  });

  app.get(`${path}/accounts/:id/setting-options`, async (c) => {
    await accounts.rowFor(c);
    const { field, query = "" } = c.req.query();
    // Any field other than language_constant, including none, gets the places.
    const options = field === "language_constant" ? OPTIONS.language_constant : OPTIONS.geo_target_constants;
    // A query with a slash is matched against values such as "languageConstants/1000", so a saved
    // setting can be turned back into its label. Other queries search the labels.
    return c.json({ data: searchIn(options, { q: query }, (one) => [query.includes("/") ? one.value : one.label]) });
  });

  app.get(`${path}/pixel-status`, (c) => {
    const { id, slug } = brandFor(c, "brand.marketing");
    // With a pixel the last event is always twelve minutes before the world's present time.
    // Without one it is null, which also empties the hosts.
    const last_event_at = hasPixel(id) ? new Date(world.now().getTime() - 12 * MINUTE).toISOString() : null;
    const hosts = last_event_at ? [{ host: `www.${slug}.example`, last_event_at }] : [];
    return c.json({ data: { available: true, last_event_at, hosts } });
  });
}
