/*
 * Keeps the public directory of an event's traders and the review that leads into it. Each trader
 * has one listing with two copies of the text: `draft`, which trader and team edit, and
 * `published`, which the public sees until it is replaced or hidden. Traders send drafts through
 * `sendListing`; the event team edits, publishes, hides or asks for changes through routes that
 * share `change`, with its version check and history. Listings are made when first looked up, and
 * those of traders who no longer trade at the event stay out of the lists and the public view.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { sendMessage } from "../outside/messages.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { table } from "../table.ts";
import { toApiTime, toIso } from "../times.ts";
import { snippetOf, tradersPagePath } from "../websites/embeds/widgets.ts";
import type { World } from "../world.ts";
import { pitchOf } from "./map-places.ts";
import { tradeSettingsOf } from "./traders/trade-settings.ts";
import { isTrading, traders, type TraderRow } from "./traders.ts";

export interface Listing {
  name: string;
  description: string;
  kind: string;
  tags: string[];
  website: string;
  instagram: string;
}

interface ListingRow {
  /** The trader's. */
  id: string;
  /** "none", "draft", "submitted", "changes_requested", "published" or "hidden". */
  status: string;
  /** As the trader wrote it last. */
  draft: Listing | null;
  /** As the public sees it. */
  published: Listing | null;
  /**
   * Null unless the listing is in the directory.
   */
  published_at: string | null;
  /** What the trader was asked to change. */
  note: string | null;
  /**
   * Oldest first; each act adds one entry.
   */
  history: { kind: string; actor: string; at: string }[];
  /** False once the trader should have heard of a change by email, and has no address. */
  email_sent?: boolean;
  /**
   * Goes up with each act of the trader or the team. The team has to send the number it saw last.
   */
  version: number;
}

/**
 * The history is left out, so that each row brings an array of its own.
 */
const fresh = { status: "none", draft: null, published: null, published_at: null, note: null, version: 1 };

/**
 * A first listing from what the trader's row already says. The tags are the first two parts of the
 * offering: "Screen prints and cards" gives "Screen prints" and "cards", while "Candles" gives
 * just one.
 */
export const listingFrom = ({ business_name, kind, offering, website }: TraderRow): Listing => ({
  name: business_name,
  description: offering,
  kind,
  tags: offering.split(/, | and /).slice(0, 2),
  website: website ?? "",
  instagram: "",
});

/**
 * Two are in the directory, one of them with a change that waits, and two more have been sent for review; less those who
 * have gone before anybody looks.
 */
const listings = table<ListingRow>((world) => {
  const at = toIso(world.startedAt);
  const sent = { kind: "submitted", actor: "trader", at };
  const published = { kind: "published", actor: "user", at };
  const listed = { status: "published", published_at: toApiTime(world.startedAt) };
  // The keys are trader ids from the trade seed. Each function gets the trader's own listing and
  // returns what differs from a draft that was sent once.
  const examples: Record<string, (listing: Listing) => Partial<ListingRow>> = {
    1: (pizza) => ({ ...listed, published: pizza, history: [sent, published] }),
    // The draft says more than the published text, so `hasChanges` is true from the start.
    2: (wine) => ({
      ...listed,
      draft: { ...wine, description: `${wine.description}, and hot apple juice for children` },
      published: wine,
      history: [sent, published, { ...sent, kind: "edited" }],
    }),
    3: () => ({ status: "submitted" }),
    5: () => ({ status: "submitted" }),
  };
  return Object.entries(examples).flatMap(([id, of]) => {
    // A trader who isn't there any more yields an empty list, which `flatMap` drops.
    const trader = traders(world).find(id);
    const draft = trader && listingFrom(trader);
    return draft ? { ...fresh, id, draft, history: [sent], ...of(draft) } : [];
  });
});

/**
 * Looking is enough to create the row, with status "none" and version 1. It is the stored row
 * itself, and the functions below change it in place.
 */
export const listingOf = (world: World, { id }: TraderRow): ListingRow =>
  listings(world).find(id) ?? listings(world).add({ ...fresh, id, history: [] });

/** A listing as the trader wants it, for the event team to publish. */
export function sendListing(world: World, trader: TraderRow, draft: Listing): void {
  const row = listingOf(world, trader);
  // A published listing keeps its status, and its old text stays public while the new draft waits.
  // Any other, even a hidden one, becomes "submitted".
  const status = row.status === "published" ? row.status : "submitted";
  const history = [...row.history, { kind: "submitted", actor: "trader", at: toIso(world.now()) }];
  // `published` is left alone here. The note goes, since the trader has now answered it.
  Object.assign(row, { draft, status, note: null, history, version: row.version + 1 });
}

/**
 * Goes by the published copy and not by the status.
 */
const isListed = ({ published }: ListingRow) => !!published;
/**
 * Compares the two as text, so the order of the keys matters as well. Edits spread new values over
 * the old draft, which keeps that order. A hidden listing has no published copy and so no changes.
 */
export const hasChanges = (row: ListingRow) =>
  isListed(row) && JSON.stringify(row.draft) !== JSON.stringify(row.published);
const isToReview = (row: ListingRow) => row.status === "submitted" || hasChanges(row);

/**
 * Gives each trading trader an entry, even one who never wrote a listing.
 */
const entriesOf = (world: World, eventId: string) =>
  traders(world)
    .all((trader) => trader.eventId === eventId && isTrading(trader))
    .map((trader) => ({ trader, listing: listingOf(world, trader) }));

/** What the public sees of an event's traders, with their pitches where the event shows them. */
export function listedTraders(world: World, eventId: string): (Listing & { pitch?: string })[] {
  const { directory_show_pitch: showsPitch } = tradeSettingsOf(world, eventId);
  // Traders without a published copy drop out. Where pitches aren't shown, `pitch` is undefined
  // and so missing from the JSON.
  return entriesOf(world, eventId).flatMap(({ trader, listing: { published } }) =>
    published ? { ...published, pitch: showsPitch ? pitchOf(world, trader)?.name : undefined } : [],
  );
}

/**
 * A listing's id is the trader's, so it goes out as `sales_vendor_id`. The two marks are worked
 * out here and not stored.
 */
const shown = ({ trader, listing }: ReturnType<typeof entriesOf>[number]) => {
  const { id, ...rest } = listing;
  const { business_name, kind } = trader;
  const marks = { in_directory: isListed(listing), has_changes: hasChanges(listing) };
  return { sales_vendor_id: Number(id), business_name, kind, ...rest, ...marks };
};

export function addTraderDirectoryRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/trader-directory";

  app.get(`${path}/share`, (c) => {
    const { id: event, status } = eventFor(c, "event.view");
    const listed = listedTraders(world, event).length;
    const snippet = snippetOf(world, { event, view: "traders" });
    // The page's address is given once somebody is listed and the event itself is published;
    // `is_live` looks at the listings alone.
    const preview_url = listed && status === "published" ? world.origin + tradersPagePath(event) : null;
    return c.json({ data: { is_live: listed > 0, listed, snippet, preview_url } });
  });

  app.get(path, (c) => {
    const all = entriesOf(world, eventFor(c, "event.workspace").id);
    // The lists overlap: a published listing with a waiting change is in the first two. The counts
    // can therefore add up to more than there are traders.
    const lists = {
      to_review: all.filter(({ listing }) => isToReview(listing)),
      published: all.filter(({ listing }) => isListed(listing)),
      not_listed: all.filter(({ listing }) => !isListed(listing)),
    };
    // Counted before the search, so the numbers on the filters don't change while somebody types.
    const counts = Object.fromEntries(Object.entries(lists).map(([name, { length }]) => [name, length]));
    // A missing filter shows everybody. The search looks at the business name and at the draft's
    // name, which may differ.
    const found = searchIn(lists[c.req.query("filter") as keyof typeof lists] ?? all, c.req.query(), (entry) => [
      entry.trader.business_name,
      entry.listing.draft?.name,
    ]);
    const { data, meta } = paged.meta({ ...pageOf(found, c.req.query(), 20) });
    return c.json({ data: (data as typeof all).map(shown), meta: { ...meta, counts } });
  });

  /** What an act of the event team makes of a trader's listing. */
  const change =
    (kind: string, act: (row: ListingRow, sent: Record<string, unknown>, trader: TraderRow) => Partial<ListingRow>) =>
    async (c: Context) => {
      const { id } = eventFor(c, "event.edit");
      const sent = await readAttributes(c);
      // Looks among this event's trading traders, so an id from another event is not found.
      const entry = entriesOf(world, id).find(({ trader }) => trader.id === c.req.param("id"));
      if (!entry) throw new Refusal(404, "This trader doesn't trade here any more");
      // The version check is inside the function handed to `oncePerRequestKey`. Done outside, it
      // would refuse a repeat of a request that has already raised the version.
      const answer = () => {
        const { listing, trader } = entry;
        if (Number(sent.expected_version) !== listing.version)
          throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: shown(entry) });
        const history = [...listing.history, { kind, actor: "user", at: toIso(world.now()) }];
        // `act` sees the listing as it was. History and version come after its result, so they
        // can't be replaced by it.
        Object.assign(listing, act(listing, sent, trader), { history, version: listing.version + 1 });
        return { data: shown(entry) };
      };
      return c.json(oncePerRequestKey(c, world, answer, sent));
    };

  app.patch(
    `${path}/:id`,
    change("edited", ({ draft, status }, sent, trader) => {
      // The keys of a listing serve as the list of what may be edited; the expected version and
      // the like fall away. A null becomes an empty string.
      const names = Object.keys(listingFrom(trader)).filter((name) => name in sent);
      const values = Object.fromEntries(names.map((name) => [name, sent[name] ?? ""]));
      return {
        draft: { ...(draft ?? listingFrom(trader)), ...values },
        status: status === "none" ? "draft" : status,
      };
    }),
  );
  app.post(
    `${path}/:id/publish`,
    change("published", ({ draft }, _, trader) => {
      // Draft and published become the same object. That works because an edit builds a new draft
      // instead of changing the old one, so the public text stays put. A trader without a draft is
      // published with what the row says.
      const listing = draft ?? listingFrom(trader);
      const published_at = toApiTime(world.now());
      return { status: "published", draft: listing, published: listing, published_at, note: null };
    }),
  );
  // The draft stays, so the listing can be published again as it was.
  app.post(
    `${path}/:id/hide`,
    // Only publishing it again fills these.
    change("hidden", () => ({ status: "hidden", published: null, published_at: null })),
  );
  app.post(
    `${path}/:id/ask-changes`,
    change("changes_asked", ({ status }, { note, notify }, { email }) => {
      // Sent only if the team asked for it and there is an address.
      if (notify && email) sendMessage(world, { to: email, subject: "Your directory listing", text: String(note) });
      // A published listing stays in the directory while the trader works on it. `email_sent` is
      // false in one case: the trader should have been told but has no address.
      return {
        note: String(note),
        status: status === "published" ? status : "changes_requested",
        email_sent: !notify || !!email,
      };
    }),
  );
}
