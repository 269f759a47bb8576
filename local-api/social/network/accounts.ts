/*
 * Defines a brand's network accounts and seeds five of them in different states, such as an
 * expiring token, a lost connection or a network that refuses posts. Each seed names only what is
 * special about it, and newAccount fills in the rest. The ids in ACCOUNTS tie the seeds to the
 * code elsewhere that refers to a particular account.
 */
import { DAY, MINUTE } from "../../clock.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";

export type Platform = "instagram" | "facebook" | "tiktok";

/** A brand's account on a network, in the platform's own words. */
export interface AccountRow {
  /**
   * A string here, while other rows hold it as a number in account_id, so it has to be converted
   * before comparing.
   */
  id: string;
  brandId: string;
  platform: Platform;
  connection_mode: "instagram_direct" | "facebook_linked" | "facebook_page" | "tiktok_business";
  scope_type: "brand" | "event" | "venue" | "series";
  event_id: number | null;
  venue_id: number | null;
  series_id: number | null;
  status: "active" | "token_expired" | "revoked" | "disconnected";
  token_health: "ok" | "expiring_soon" | "token_expired" | "revoked" | "disconnected";
  lock_version: number;
  username: string;
  display_name: string;
  profile_picture_url: string | null;
  followers_count: number;
  /** Where one isn't named, the network's usual holds. */
  capabilities: Record<string, boolean>;
  inbox_settings: {
    bridge_enabled: boolean;
    auto_reply_mode: "off" | "draft" | "auto";
    event_id_hint: number | null;
    concierge_widget_id: number | null;
  };
  requires_approval: boolean;
  last_synced_at: string | null;
  /** The network takes nothing that is posted here. */
  refusesPosts?: boolean;
}

/**
 * The four fields that have no default must be given; everything else may be.
 */
type NewAccount = Pick<AccountRow, "brandId" | "platform" | "username" | "display_name"> & Partial<AccountRow>;

/**
 * The mode an account gets when none is given. “facebook_linked” is never a default and has to be
 * passed in.
 */
const MODES = { instagram: "instagram_direct", facebook: "facebook_page", tiktok: "tiktok_business" } as const;

/**
 * The given values are spread last and so win over the defaults. That goes for whole objects as
 * well: a partial inbox_settings would replace the default one, not merge with it.
 */
export const newAccount = (world: World, values: NewAccount): Omit<AccountRow, "id"> => ({
  connection_mode: MODES[values.platform],
  scope_type: "brand",
  event_id: null,
  venue_id: null,
  series_id: null,
  status: "active",
  token_health: "ok",
  lock_version: 1,
  profile_picture_url: null,
  followers_count: 0,
  capabilities: {},
  inbox_settings: { bridge_enabled: true, auto_reply_mode: "off", event_id_hint: null, concierge_widget_id: null },
  requires_approval: false,
  last_synced_at: toApiTime(world.now()),
  ...values,
});

export const ACCOUNTS = { instagram: "1", facebook: "2", event: "3", disconnected: "4", refusing: "5" } as const;

export const accounts = table<AccountRow>((world) => {
  // Typed by the keys of ACCOUNTS, so an id added there without a seed here doesn't compile.
  const seeded: Record<keyof typeof ACCOUNTS, Omit<NewAccount, "brandId">> = {
    instagram: {
      platform: "instagram",
      username: "lanternhall",
      display_name: "Lantern Hall",
      followers_count: 18_420,
      requires_approval: true,
      capabilities: { hashtag_search: true, business_discovery: true },
    },
    facebook: { platform: "facebook", username: "lanternhall", display_name: "Lantern Hall", followers_count: 7310 },
    event: {
      platform: "instagram",
      username: "winterlightsbristol",
      display_name: "Winter Lights",
      scope_type: "event",
      event_id: 101,
      token_health: "expiring_soon",
      followers_count: 2180,
    },
    disconnected: {
      platform: "tiktok",
      username: "lanternhall",
      display_name: "Lantern Hall",
      status: "disconnected",
      token_health: "disconnected",
      followers_count: 940,
    },
    refusing: {
      platform: "facebook",
      username: "lanternhallnights",
      display_name: "Lantern Hall nights",
      scope_type: "series",
      series_id: 2,
      followers_count: 610,
      refusesPosts: true,
    },
  };
  // Only a seed that names a status, here the disconnected one, counts as stale and was last
  // synced 12 days before the start. The others were synced 8 minutes before it.
  const syncedAt = ({ status }: Partial<AccountRow>) => Number(world.startedAt) - (status ? 12 * DAY : 8 * MINUTE);
  // Object.entries widens the keys to string, hence the cast to look up the fixed id.
  return Object.entries(seeded).map(([name, values]) => ({
    id: ACCOUNTS[name as keyof typeof ACCOUNTS],
    ...newAccount(world, { brandId: "10", last_synced_at: toApiTime(syncedAt(values)), ...values }),
  }));
});
