/*
 * Makes up what a network would show of other people's content: posts under a hashtag and the
 * profile of another account. Refreshing a hashtag creates rows in the found table, and the plain
 * listing reads only what earlier refreshes saved. Numbers come from chanceOf with a seed derived
 * from the hashtag or username, so the same question gets the same figures. Every route first
 * checks the account in the path.
 */
import { Refusal, readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { HOUR } from "../../clock.ts";
import { pageOf, paged } from "../../paging.ts";
import { chanceOf } from "../../sales/chance.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { picture } from "../network/posts.ts";
import { accountFor } from "./asked.ts";

/** A post by somebody else under a hashtag, as it was found. */
interface FoundRow {
  id: string;
  account_id: string;
  hashtag: string;
  mode: string;
  external_id: string;
  caption: string | null;
  media_type: string;
  permalink: string;
  /**
   * Null for reels, which have their picture in thumbnail_url alone, and for images found without
   * a picture.
   */
  media_url: string | null;
  thumbnail_url: string | null;
  posted_at: string | null;
  first_seen_at: string;
  like_count: number;
  comments_count: number;
}

const found = table<FoundRow>();

const CAPTIONS = ["First in the queue!", "What a night", null, "Lanterns everywhere you look", "Who else is going?"];
const FOUND_AT_ONCE = 6;

/**
 * Turns text into a repeatable number below a million. Starting from 7, each letter multiplies by
 * 31 and adds its code: "a" gives 7 * 31 + 97 = 314.
 */
const seedOf = (text: string) => [...text].reduce((seed, letter) => seed * 31 + letter.charCodeAt(0), 7) % 1e6;

/** What the network finds now, each time a few posts more. */
function lookFor(world: World, own: Pick<FoundRow, "account_id" | "hashtag" | "mode">): FoundRow[] {
  // Counted before anything is created, so numbering goes on where it stopped: the first refresh
  // makes 0 to 5, the next 6 to 11. Rows of all accounts count, which keeps external_id from
  // repeating within a hashtag and mode.
  const known = found(world).all((row) => row.hashtag === own.hashtag && row.mode === own.mode).length;
  const now = Number(world.now());
  return Array.from({ length: FOUND_AT_ONCE }, (_, place) => {
    const number = known + place;
    const chance = chanceOf(seedOf(own.hashtag) + number);
    // Out of every five numbers, the one with remainder 2 is a reel and the one with remainder 4
    // is an image without a picture. In the first refresh those are 2 and 4.
    const [media_type, hasPicture] = number % 5 === 2 ? ["REELS", true] : ["IMAGE", number % 5 !== 4];
    const media = hasPicture ? picture(world, 80 + number).url : null;
    // Posting times go back three hours per place, from 3 to 18 hours ago. Every fourth number,
    // such as 3 or 7, has none, so readers of posted_at must cope with null.
    return found(world).create({
      ...own,
      external_id: `${own.hashtag}-${own.mode}-${number}`,
      caption: CAPTIONS[number % CAPTIONS.length] ?? null,
      media_type: media_type as string,
      permalink: `${world.origin}/_outside/social/1`,
      media_url: media_type === "REELS" ? null : media,
      thumbnail_url: media,
      posted_at: number % 4 === 3 ? null : toApiTime(now - (place + 1) * 3 * HOUR),
      first_seen_at: toApiTime(now),
      like_count: chance.between(3, 900),
      comments_count: chance.between(0, 60),
    });
  });
}

/** What the network shows of others: the posts under a hashtag, and another account's profile. */
export function addOutsideLooks({ app, world }: Api): void {
  const path = "/api/brand/:brandId/social/accounts/:accountId/insights";

  app.get(`${path}/hashtag-media`, (c) => {
    const account = accountFor(c, world, "brand.social.analytics");
    const { hashtag, mode, ...query } = c.req.query();
    // No search happens here; a hashtag that was never refreshed for this account gives an empty
    // page.
    const saved = found(world).all(
      (row) => row.account_id === account.id && row.hashtag === hashtag && row.mode === mode,
    );
    return c.json(paged.cursor(pageOf(saved.toReversed(), query, 12)));
  });

  app.post(`${path}/hashtag-media/refresh`, async (c) => {
    const account = accountFor(c, world, "brand.social.analytics");
    const { hashtag = "", mode = "recent" } = await readAttributes<Record<string, string>>(c);
    // Asked before lookFor, so a refused search leaves no rows behind.
    if (!account.capabilities.hashtag_search) throw new Refusal(422, "Reconnect this account to search for hashtags");
    return c.json({ data: { items: lookFor(world, { account_id: account.id, hashtag, mode }).toReversed() } });
  });

  app.get(`${path}/business-discovery`, (c) => {
    accountFor(c, world, "brand.social.analytics");
    const username = c.req.query("username") ?? "";
    // Takes 3 to 30 letters, digits, underscores or dots; anything else is answered as an unknown
    // business.
    if (!/^[\w.]{3,30}$/.test(username)) throw new Refusal(404, "There is no business account with this username");
    const chance = chanceOf(seedOf(username));
    // Runs of dots and underscores become one space and the first letter is raised:
    // "the_blue.room" becomes "The blue room".
    const name = username.replaceAll(/[._]+/g, " ").replace(/^./, (letter) => letter.toUpperCase());
    const counts = { followers_count: chance.between(800, 90_000), media_count: chance.between(40, 2000) };
    return c.json({ data: { name, username, ...counts, biography: "Concerts, clubs and everything between." } });
  });
}
