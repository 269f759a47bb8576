/*
 * Turns an account's fan comments into an analysis with topics, repeated questions and the
 * conversations under its busiest posts. A request either names a stored snapshot or gets the
 * latest ready one for its period, and a build starts first where there is none or a retry is
 * asked for. A build only stores a running row, which a timer on the world's clock fills in later,
 * so the first answer comes back empty. A snapshot keeps just the comments: everything else is
 * worked out from them again at each request.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { groupBy, sum } from "../../rows.ts";
import { userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import type { AccountRow } from "../network/accounts.ts";
import { comments, type CommentRow } from "../network/comments.ts";
import { fans, nameOfFan, ordersOfFan, showFan } from "../network/fans.ts";
import { posts } from "../network/posts.ts";
import { sentimentOf } from "../network/sentiment.ts";
import { accountFor, daysOf, permalinkOf } from "./asked.ts";
import { moodOf } from "./sentiment.ts";

/** What an account's fans said in a period, as it was read at one moment. */
interface SnapshotRow {
  id: string;
  account_id: number;
  days: number;
  status: "running" | "ready" | "failed";
  /**
   * Null while the build is running.
   */
  generated_at: string | null;
  /** The comments that were read, from the oldest on. */
  read: CommentRow[];
}

const snapshots = table<SnapshotRow>();

const BUILD_MS = 6 * SECOND;

function build(world: World, account: AccountRow, days: number): SnapshotRow {
  const own = { account_id: Number(account.id), days };
  // This has to be counted before the new row is created, or it would never be true. It looks at
  // the account's snapshots of every period, so a failed first one for 7 days lets a build for 30
  // days succeed.
  const isFirst = !snapshots(world).all((row) => row.account_id === own.account_id).length;
  const row = snapshots(world).create({ ...own, status: "running", generated_at: null, read: [] }, 0);
  world.clock.after(BUILD_MS, () => {
    // The time is taken when the timer fires, so the period ends at the moment of reading and
    // comments that arrive during the build are included.
    const now = Number(world.now());
    const isRead = ({ account_id, commented_at }: CommentRow) =>
      account_id === own.account_id && fromApiTime(commented_at) > now - days * DAY;
    // An account that refuses posts is as unwilling here, until somebody tries again.
    const status = account.refusesPosts && isFirst ? "failed" : "ready";
    // The stored row itself is changed, which is how a later request sees the build as done.
    Object.assign(row, { status, generated_at: toApiTime(now), read: comments(world).all(isRead) });
  });
  return row;
}

/**
 * A text counts under each topic whose pattern it matches. The patterns must stay without the g
 * flag, because test() would then remember its position from one text to the next and miss
 * matches.
 */
const TOPICS: [name: string, words: RegExp][] = [
  ["Tickets and prices", /ticket|expensive|price/i],
  ["Getting in", /doors|step-free|way in|dogs/i],
  ["The programme", /support act|choir|night/i],
  ["Waiting for an answer", /no answer|anybody there/i],
];

/**
 * The mood with the most texts, or null for no texts. The sort is stable, so a tie goes to the
 * group that groupBy lists first.
 */
const mostlyOf = (texts: string[]) =>
  [...groupBy(texts, sentimentOf)].toSorted(([, a], [, b]) => b.length - a.length)[0]?.[0] ?? null;

function topicsIn(read: CommentRow[]) {
  return TOPICS.flatMap(([topic, words]) => {
    // A text counts once per topic, however many words match: “Still no answer to my message. Is
    // anybody there?” adds one to “Waiting for an answer”. The example below is the last match,
    // the latest one, as comments are read from the oldest on.
    const said = read.map(({ text }) => text).filter((text) => words.test(text));
    return said.length ? { topic, count: said.length, sentiment: mostlyOf(said), example: said.at(-1) } : [];
  }).toSorted((a, b) => b.count - a.count);
}

const questionsIn = (read: CommentRow[]) =>
  [
    ...groupBy(
      read.filter(({ text }) => text.endsWith("?")),
      ({ text }) => text,
    ),
  ]
    .map(([question, own]) => ({ question, count: own.length }))
    .toSorted((a, b) => b.count - a.count)
    .slice(0, 6);

/** Under a post the first comment counts as the one that the others answer. */
function conversationsIn(world: World, read: CommentRow[], account: AccountRow, user: UserRow) {
  const profileOf = (id: number) => {
    const fan = fans(world).find(id);
    if (!fan) return null;
    const shown = showFan(world, fan, user);
    // Orders are only counted where the profile, as shown to this user, says ticket buyer;
    // otherwise the count is 0.
    const ticket_order_count = shown.is_ticket_buyer ? ordersOfFan(world, fan).length : 0;
    return { ...shown, id: Number(fan.id), ticket_order_count };
  };
  const labelOf = (id: number) => nameOfFan(fans(world).find(id)!);
  // The posts with the most comments come first, and only five of them are shown.
  const byPost = [...groupBy(read, ({ post_id }) => post_id)].toSorted(([, a], [, b]) => b.length - a.length);
  return byPost.slice(0, 5).map(([postId, said]) => {
    const post = posts(world).find(postId)!;
    const root = said[0]!;
    // Replies are stored without an id, so one is made from the comment's: the first reply to
    // comment 12 becomes 1201. The “to” on each entry names whom it addresses and later gives the
    // edges.
    const answers = said.flatMap(({ id, social_user_id, replies }) =>
      replies.map((reply, place) => ({
        id: Number(id) * 100 + place + 1,
        parent_id: Number(id),
        author_id: `account-${account.id}`,
        author_label: account.display_name,
        is_brand: true,
        text: reply.text,
        sentiment: null,
        like_count: 0,
        commented_at: reply.at,
        profile: null,
        to: `fan-${social_user_id}`,
      })),
    );
    // Every fan comment hangs on the root, and the root has no parent. The root addresses its own
    // author, and entries from an author to themselves are dropped from the edges, so it draws
    // none.
    const ofFans = said.map(({ id, social_user_id, text, sentiment, like_count, commented_at }) => ({
      id: Number(id),
      parent_id: id === root.id ? null : Number(root.id),
      author_id: `fan-${social_user_id}`,
      author_label: labelOf(social_user_id),
      is_brand: false,
      text,
      sentiment,
      like_count,
      commented_at,
      profile: profileOf(social_user_id),
      to: `fan-${root.social_user_id}`,
    }));
    // The root is in here too, hence the minus one in reply_count: six comments with one brand
    // reply make 7 entries and a reply_count of 6.
    const all = [...ofFans, ...answers];
    // A fan who comments several times under the post is one participant.
    const participants = [...new Set(said.map(({ social_user_id }) => social_user_id))].map(profileOf);
    const texts = said.map(({ text }) => text);
    // The total is taken out, so that only moods remain in the counts.
    const { scored: _scored, ...sentiment_counts } = moodOf(texts);
    return {
      root_comment_id: Number(root.id),
      media_id: postId,
      permalink: permalinkOf(world, post),
      caption: post.payload.caption,
      summary: `${participants.length} fans talk about this post, and ${sum(said, ({ replies }) => Number(!replies.length))} comments have no answer yet.`,
      topic: topicsIn(said)[0]?.topic ?? null,
      dominant_sentiment: mostlyOf(texts),
      sentiment_counts,
      participant_count: participants.length,
      reply_count: all.length - 1,
      participants,
      edges: all.filter(({ author_id, to }) => author_id !== to).map(({ author_id: from, to }) => ({ from, to })),
      comments: all,
    };
  });
}

function summaryOf(read: CommentRow[]): string | null {
  const [topic] = topicsIn(read);
  const mood = mostlyOf(read.map(({ text }) => text));
  // A topic means that at least one text was read, so the mood can't be null in this sentence.
  return topic ? `Fans write most about “${topic.topic}”, and most of what they say is ${mood}.` : null;
}

export function addVoice({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/accounts/:accountId/insights/audience-voice", (c) => {
    const account = accountFor(c, world, "brand.social.voice");
    const user = userFor(c, "brand.social.voice", account.brandId);
    const days = daysOf(c);
    const { snapshot_id, retry } = c.req.query();
    // Only this account's snapshots are searched, so an id that belongs to another account ends in
    // the 404 below.
    const own = snapshots(world).all((row) => row.account_id === Number(account.id));
    const named = snapshot_id && own.find(({ id }) => id === snapshot_id);
    if (snapshot_id && !named) throw new Refusal(404, "This analysis doesn't exist any more");
    // A function rather than a list, because the rows have to be read again after a build has
    // added one.
    const ofPeriod = () => snapshots(world).all((row) => row.account_id === Number(account.id) && row.days === days);
    // A failed snapshot isn't built again by itself: that takes a retry, for which any non-empty
    // value will do. While the latest one is running, a retry starts no second build.
    if (!snapshot_id && (retry || !ofPeriod().length) && ofPeriod().at(-1)?.status !== "running")
      build(world, account, days);
    // This can be undefined when a named snapshot covers another period than the one asked for.
    // The code below therefore reads it only where no snapshot is named.
    const latest = ofPeriod().at(-1)!;
    // What was read before stays in view while it is read again.
    const shown = named || (ofPeriod().findLast(({ status }) => status === "ready") ?? latest);
    const { id, status, generated_at, read } = shown;
    return c.json({
      data: {
        snapshot_id: Number(id),
        is_historical: !!named,
        account_id: Number(account.id),
        event_id: account.event_id,
        days: shown.days,
        status,
        is_refreshing: !named && latest.status === "running",
        generated_at,
        source_comments_count: read.length,
        sampled_comments: read.length,
        summary: summaryOf(read),
        topics: topicsIn(read),
        faqs: questionsIn(read),
        conversations: conversationsIn(world, read, account, user),
      },
    });
  });
}
