/*
 * Holds the tables of ad accounts, ads and campaigns together with the fixed list of networks that
 * the ads routes share. The campaign seeds are written as days before the world's start and turned
 * into full rows, with runs from which spending can be computed straight away. Rows refer to a
 * network by its key, which networkOf resolves.
 */
import { DAY, HOUR } from "../../clock.ts";
import { mainCurrencyOf } from "../../sales/figures.ts";
import { table } from "../../table.ts";

/**
 * A route pattern: the brand's id is filled in from the address of each request.
 */
export const ADS = "brands/:brandId/ads";

/** Floors are US cents a day; `cpm` is the US cents that a thousand impressions cost; `source` tags the ads' links. */
export const NETWORKS = [
  { network: "meta", display_name: "Meta", auth_type: "oauth", floor: 100, cpm: 700, source: "facebook" },
  { network: "google", display_name: "Google Ads", auth_type: "oauth", floor: 500, cpm: 900, source: "google" },
  { network: "tiktok", display_name: "TikTok", auth_type: "oauth", floor: 2000, cpm: 500, source: "tiktok" },
  { network: "snapchat", display_name: "Snapchat", auth_type: "oauth", floor: 500, cpm: 400, source: "snapchat" },
  { network: "reddit", display_name: "Reddit", auth_type: "api_key", floor: 500, cpm: 600, source: "reddit" },
];

/**
 * An unknown key gives undefined, so this serves as a check of what was sent as well as a lookup.
 */
export const networkOf = (key: unknown) => NETWORKS.find(({ network }) => network === key);

/** Whether the brand's own website carries the platform's pixel. */
export const hasPixel = (brandId: string): boolean => brandId === "10";

interface AccountRow {
  id: string;
  brandId: string;
  network: string;
  name: string;
  external_account_id: string;
  status: "connected" | "error";
  last_error?: string | null;
  last_synced_at: string;
  /**
   * Absent until the settings action has been used for the first time.
   */
  settings?: { geo_target_constants: string[]; language_constant: string };
  settings_version: number;
  settings_updated_at?: string;
  settings_updated_by_customer_id?: number;
}

/**
 * The slice leaves out Reddit, so brand 10 starts with no account there. The spread for Snapchat
 * comes last so that its error overrides "connected", which makes launches on it fail until it is
 * connected again. Google, in place 1, gets the id "482101".
 */
export const adAccounts = table<AccountRow>((world) =>
  NETWORKS.slice(0, 4).map(({ network, display_name }, place) => ({
    id: String(place + 1),
    brandId: "10",
    network,
    name: `${world.brands.find("10")?.displayName} on ${display_name}`,
    external_account_id: network === "meta" ? "act_482100" : `48210${place}`,
    last_synced_at: new Date(world.startedAt.getTime() - HOUR).toISOString(),
    settings_version: 1,
    status: "connected",
    ...(network === "snapchat" && { status: "error", last_error: "The sign-in has expired." }),
  })),
);

interface CreativeRow {
  id: string;
  brandId: string;
  name: string;
  headline: string | null;
  body: string | null;
  call_to_action: string | null;
  destination_url: string | null;
  status: "ready" | "archived";
}

export const adCreatives = table<CreativeRow>(() => [
  {
    id: "1",
    brandId: "10",
    name: "Line-up announcement",
    headline: "The full line-up is here",
    body: "One night, two rooms, no repeats. Last time sold out.",
    call_to_action: "Get tickets",
    destination_url: null,
    status: "ready",
  },
]);

/**
 * One network's part in a campaign, with a status of its own: a launch can succeed on one network
 * and fail on another.
 */
export interface Deployment {
  network: string;
  status: "draft" | "queued" | "deploying" | "active" | "paused" | "completed" | "failed";
  /**
   * Counts only in relation to the other deployments: 1 beside 1 is half the budget, 1 beside 3 a
   * quarter.
   */
  budget_weight: number;
  creative_id?: string | null;
  external_campaign_id?: string;
  last_synced_at?: string;
  last_error?: string | null;
  /** When it was spending, and how much a day. */
  runs: { from: number; to?: number; perDay: number }[];
  /**
   * One flag serves both staged failures, as they belong to different networks.
   */
  hasFailedOnce?: boolean;
}

export interface CampaignRow {
  id: string;
  brandId: string;
  version: number;
  name: string;
  objective: string;
  event_id: number | string | null;
  /**
   * The choice as it was sent. Saving a campaign rebuilds deployments from this list.
   */
  networks: string[];
  currency: string;
  budget_mode: string;
  /**
   * An amount per day when budget_mode is "daily", and for the whole time from start to end
   * otherwise.
   */
  budget_cents: number | null;
  starts_at: string | null;
  ends_at: string | null;
  destination_url: string | null;
  notes: string | null;
  suppress_purchasers: boolean;
  creative_id: number | string | null;
  status: "draft" | "scheduled" | "active" | "paused" | "completed" | "archived";
  deployments: Deployment[];
  /** The `utm_campaign` of its links, by which orders are credited to it. */
  tag: string;
}

/**
 * Dates hang on the world's start, so the seeds keep their age whenever the world begins.
 */
export const adCampaigns = table<CampaignRow>((world) => {
  const daysAgo = (days: number) => world.startedAt.getTime() - days * DAY;
  type Seed = [name: string, eventId: string, CampaignRow["status"], networks: string[], from: number, to?: number];
  // The first of these starts 826 days ago and the last 21, each running for three days. Those
  // that began more than 365 days ago, the first 66, are archived.
  const weekly = Array.from({ length: 116 }, (_, week): Seed => {
    const ago = (116 - week) * 7 + 14;
    // Neighbouring pairs rotate through the first four networks: week 1 has Meta and Google, week
    // 4 Snapchat and Meta.
    const networks = [NETWORKS[week % 4]!.network, NETWORKS[(week + 1) % 4]!.network];
    return [`Weekly listings ${week + 1}`, "107", ago > 365 ? "archived" : "completed", networks, ago, ago - 3];
  });
  const seeds: Seed[] = [
    ...weekly,
    ["Kyoto last call", "110", "completed", ["meta", "google"], 28, 18],
    ["Tour awareness", "102", "paused", ["meta", "snapchat"], 20, 6],
    ["Final week push", "101", "draft", ["meta", "google", "tiktok"], 0],
    ["Line-up", "101", "active", ["meta", "google"], 24],
  ];
  // A seed whose event doesn't exist is dropped. Ids come from the place in the seed list, so the
  // others keep theirs.
  return seeds.flatMap(([name, eventId, status, networks, from, to], place) => {
    const event = world.events.find(eventId);
    if (!event) return [];
    const currency = mainCurrencyOf(event);
    const perDay = currency === "JPY" ? 3000 : 2000;
    // Without an end the run stays open and goes on spending up to the present.
    const run = { from: daysAgo(from), to: to && daysAgo(to), perDay };
    // Each deployment gets its own copy of the run, because move writes the end into it and would
    // otherwise stop the other networks too. Deployments know no "archived", so those count as
    // completed.
    const deployments = networks.map((network): Deployment => ({
      network,
      budget_weight: 1,
      creative_id: "1",
      status: status === "archived" || status === "scheduled" ? "completed" : status,
      runs: status === "draft" ? [] : [{ ...run }],
      external_campaign_id: status === "draft" ? undefined : `${network}-2385${place}`,
    }));
    // The budget is the daily rate times the number of networks, so with equal weights move
    // arrives at the same rate again: 4,000 × 1/2 = 2,000.
    return {
      id: String(place + 1),
      brandId: event.ownerId,
      version: 1,
      name,
      objective: status === "paused" ? "awareness" : "ticket_sales",
      event_id: eventId,
      networks,
      currency,
      budget_mode: "daily",
      budget_cents: perDay * networks.length,
      starts_at: from ? new Date(run.from).toISOString() : null,
      ends_at: run.to && status !== "paused" ? new Date(run.to).toISOString() : null,
      destination_url: null,
      notes: null,
      suppress_purchasers: true,
      creative_id: "1",
      status,
      deployments,
      tag: name === "Line-up" ? "line-up" : `ad-${place + 1}`,
    };
  });
});
