/*
 * Connects a brand to outside mailing and customer tools, keeps the settings of each connection
 * and plays out a contact sync. A connection comes about through an API key or through the consent
 * page, and both ways end in `connect`, which holds a brand to one row per provider. Routes reach
 * a row through `connectionFor`, which checks the brand's rights before the row's owner. A sync
 * runs no background work: the start is stored in `run`, and `crmSyncOf` works out the progress
 * from the clock whenever it is asked.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { HOUR, SECOND } from "../../clock.ts";
import { brandCustomersOf } from "../../orders/customers.ts";
import { askToConnect, CONNECT_RESULTS } from "../../outside/connect.ts";
import { brandFor } from "../../rights.ts";
import { ordersOfBrand } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";

const API_KEY = { name: "api_key", label: "API key", required: true, secret: true };

// prettier-ignore
const PROVIDERS = [
  {
    provider: "mailchimp", display_name: "Mailchimp", auth_type: "oauth", category: "email", key_fields: [API_KEY],
    capabilities: { oauth: true, api_key: true, audiences: true, ecommerce: true },
  },
  {
    provider: "brevo", display_name: "Brevo", auth_type: "key", category: "email",
    key_fields: [{ ...API_KEY, help_url: "https://help.brevo.example/keys" }, { name: "account", label: "Account name" }],
    capabilities: { api_key: true, audiences: true },
  },
  { provider: "hubspot", display_name: "HubSpot", auth_type: "oauth", category: "crm", capabilities: { oauth: true, crm: true } },
];

const AUDIENCES = [
  { id: "news", name: "Newsletter", member_count: 1840 },
  { id: "members", name: "Members", member_count: 312 },
];

/**
 * Turns a label into a field name: "Postal code" becomes "postal_code". `replace` with a string
 * changes the first space only, which is enough for labels of two words at most.
 */
const CRM_FIELDS = ["First name", "Last name", "Phone", "Mobile", "City", "Postal code", "Country", "Unsubscribed"].map(
  (label) => ({ name: label.toLowerCase().replace(" ", "_"), label }),
);

/**
 * The length of a sync, whatever the number of contacts.
 */
const SYNC_TAKES = 8 * SECOND;

/**
 * Both the defaults of a new connection and the list of fields that a patch may set. A key added
 * here can be changed by clients at once.
 */
const SETTINGS = {
  audience_id: "",
  sync_buyers: true,
  sync_optins: true,
  sync_ecommerce: false,
  send_via_marketing_platform: false,
  hide_newsletter_form: false,
};

/**
 * Builds new `crm` objects on each call. The patch route changes them in place, so a shared
 * constant would leak one brand's choices into another's.
 */
const connectionOf = (brandId: string, provider: string, name: string) => ({
  brandId,
  provider,
  name,
  status: "connected",
  is_connected: true,
  last_synced_at: null as string | null,
  ...SETTINGS,
  crm: {
    field_mapping: { first_name: "first_name", last_name: "last_name" },
    choices: { send_contacts: true, send_activities: true },
  },
  run: null as { startedAt: number; contacts: number; activities: number; isEmpty: boolean } | null,
});
/**
 * Derived from `connectionOf`, whose `null as` casts let the sync date and the run be filled in
 * later.
 */
type ConnectionRow = ReturnType<typeof connectionOf> & { id: string };

// Brand 12 has no integrations any more, and still a connection.
const marketingConnections = table<ConnectionRow>((world) =>
  ["10", "12"].map((brandId) => ({
    id: brandId,
    ...connectionOf(brandId, "mailchimp", "Lantern Hall"),
    audience_id: "news",
    last_synced_at: new Date(+world.startedAt - HOUR).toISOString(),
  })),
);

/** A second connection to a provider renews the first, and keeps its settings. */
function connect(world: World, brandId: string, provider: string, name?: string): ConnectionRow {
  // Looks at disconnected and connected rows alike, by brand and provider.
  const [held] = marketingConnections(world).all((row) => row.brandId === brandId && row.provider === provider);
  // Without an account name the brand's own display name is used. An empty string counts as a
  // name, since `??` passes over only null and undefined.
  const account = name ?? world.brands.find(brandId)!.displayName;
  return held
    ? Object.assign(held, { name: account, status: "connected", is_connected: true })
    : marketingConnections(world).create(connectionOf(brandId, provider, account));
}

function crmSyncOf(world: World, { crm: settings, run }: ConnectionRow) {
  if (!run) return { settings, last_run: null };
  // A run with both choices switched off fails at once. It comes before the progress, so it never
  // counts as running and can be started again straight away.
  if (run.isEmpty) return { settings, last_run: { status: "failed", error_code: "nothing_selected" } };
  // The share done, held at 1 after the eight seconds. Two seconds in it is 0.25, so 100 contacts
  // show as 25 sent.
  const done = Math.min(1, (+world.now() - run.startedAt) / SYNC_TAKES);
  const last_run = {
    status: done < 1 ? "running" : "finished",
    contacts_sent: Math.floor(run.contacts * done),
    activities_sent: Math.floor(run.activities * done),
    finished_at: done < 1 ? null : new Date(run.startedAt + SYNC_TAKES).toISOString(),
  };
  return { settings, last_run };
}

/**
 * Leaves out the sync's settings and run, which the crm-sync route reports instead.
 */
const show = ({ crm: _crm, run: _run, ...shown }: ConnectionRow) => shown;

/** A brand that is open for integrations, for one who may set them up. */
export function integratingBrandFor(c: Context) {
  const brand = brandFor(c, "brand.marketing");
  // Staff get past the brand's flag, but only after `brandFor` has checked the right.
  if (!brand.flagEnableMarketingPlatform && !userOf(c, c.var.world).ksStaff)
    throw new Refusal(403, "Integrations aren't available for this brand.");
  return brand;
}

export function addMarketingConnectionRoutes(api: Api): void {
  const { app, world } = api;
  const base = "/api/brands/:brandId/marketing-platform";
  const one = `${base}/connections/:connectionId`;

  // The default brand is worked out only if none is passed, so the delete route can hand in a
  // brand that would fail the integrations check.
  function connectionFor(c: Context, brand = integratingBrandFor(c)): ConnectionRow {
    const row = marketingConnections(world).find(c.req.param("connectionId"));
    // A missing row gives undefined, so an unknown id and another brand's connection are refused
    // alike.
    if (row?.brandId !== brand.id) throw new Refusal(404, "This connection doesn't exist any more");
    return row;
  }
  function providerNamed(key?: string) {
    const provider = PROVIDERS.find((each) => each.provider === key);
    if (!provider) throw new Refusal(404, "This tool can't be connected");
    return provider;
  }

  // The comma runs the check for its refusal and then answers with the list.
  app.get(`${base}/providers`, (c) => (integratingBrandFor(c), c.json({ data: PROVIDERS })));

  // Listing and disconnecting stay open to a brand that has lost its integrations.
  app.get(`${base}/connections`, (c) => {
    const { id } = brandFor(c, "brand.marketing");
    return c.json({
      data: marketingConnections(world)
        .all(({ brandId }) => brandId === id)
        .map(show),
    });
  });
  app.delete(one, (c) => {
    marketingConnections(world).remove(connectionFor(c, brandFor(c, "brand.marketing")).id);
    return c.body(null, 204);
  });

  app.post(`${base}/connections`, async (c) => {
    const brand = integratingBrandFor(c);
    const sent = await readAttributes<{ provider?: string; credentials?: { api_key?: string; account?: string } }>(c);
    const { provider, display_name, capabilities } = providerNamed(sent.provider);
    // Refuses a provider that doesn't take keys, whatever was sent, and a missing key as well as
    // one with the wrong beginning.
    if (!capabilities.api_key || !sent.credentials?.api_key?.startsWith("key-"))
      throw new Refusal(422, `${display_name} didn't accept this key. Its keys start with "key-".`);
    return c.json({ data: show(connect(world, brand.id, provider, sent.credentials.account)) }, 201);
  });

  app.patch(one, async (c) => {
    const row = connectionFor(c);
    const { crm_settings, ...sent } = await readAttributes<{ crm_settings?: Partial<ConnectionRow["crm"]> }>(c);
    // Copies only the names in `SETTINGS`. Fields such as `id`, `brandId` or `status` in the body
    // are dropped, so a patch can't move a connection to another brand.
    Object.assign(row, Object.fromEntries(Object.entries(sent).filter(([name]) => Object.hasOwn(SETTINGS, name))));
    // Merges into the present mapping, so fields that weren't sent keep their values. Without
    // `crm_settings` this and the next line change nothing.
    Object.assign(row.crm.field_mapping, crm_settings?.field_mapping);
    Object.assign(row.crm.choices, crm_settings?.choices);
    return c.json({ data: show(row) });
  });

  app.get(`${one}/audiences`, (c) => (connectionFor(c), c.json({ data: AUDIENCES })));
  app.get(`${one}/crm-fields`, (c) => (connectionFor(c), c.json({ data: CRM_FIELDS })));
  app.get(`${one}/crm-sync`, (c) => c.json({ data: crmSyncOf(world, connectionFor(c)) }));
  app.post(`${one}/crm-sync`, (c) => {
    const row = connectionFor(c);
    // Read before a new run is stored, otherwise the answer would report the run that this very
    // request starts.
    const already_running = crmSyncOf(world, row).last_run?.status === "running";
    const { send_contacts, send_activities } = row.crm.choices;
    // A second request during a run leaves it alone. The totals are counted once at the start, so
    // later orders don't shift the progress.
    if (!already_running)
      row.run = {
        startedAt: +world.now(),
        contacts: send_contacts ? brandCustomersOf(world, row.brandId).size : 0,
        activities: send_activities ? ordersOfBrand(world, row.brandId).length : 0,
        isEmpty: !send_contacts && !send_activities,
      };
    return c.json({ data: { ...crmSyncOf(world, row), already_running } });
  });

  app.get(`${base}/:provider/authorize`, (c) => {
    const brandId = integratingBrandFor(c).id;
    const { provider, display_name } = providerNamed(c.req.param("provider"));
    const authorize_url = askToConnect(c, {
      question: `May Kestrune add contacts to your ${display_name} account?`,
      answer(choice) {
        // The row is made or renewed only once the user allows it. Whatever the choice, the
        // browser goes back to the brand's page with the result in the address.
        if (choice === "allow") connect(world, brandId, provider);
        return `/brand/${brandId}/marketing-platform?marketing_connection=${CONNECT_RESULTS[choice]}`;
      },
    });
    return c.json({ data: { authorize_url } });
  });
}
