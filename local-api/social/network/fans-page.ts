// What fans see of a brand's accounts, and all that they can do there.
import { html } from "hono/html";
import type { Api } from "../../api.ts";
import { addOutsidePage, outsidePage, readForm } from "../../outside/frame.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts, type AccountRow } from "./accounts.ts";
import { comments } from "./comments.ts";
import { conversationOf, threadOf } from "./conversations.ts";
import { commentOn, follow, mentionIn, openLink, writeTo } from "./fan-acts.ts";
import { fans, nameOfFan, type FanRow } from "./fans.ts";
import { addressOf, linkOf } from "./links.ts";
import { PICTURES_PATH, posts, type PostRow } from "./posts.ts";

const PATH = "/_outside/social";
const SHOWN_POSTS = 8;

/**
 * Accounts in any other state are left out of the list and can't be opened by their address
 * either.
 */
const isOn = ({ status }: AccountRow) => status === "active";

/**
 * A username is looked up within the account's platform, so the same name on Instagram and on
 * Facebook is two fans. An unknown name becomes a new row with no customer behind it, first seen
 * and last active now.
 */
function fanNamed(world: World, account: AccountRow, username: string): FanRow {
  const [known] = fans(world).all((fan) => fan.platform === account.platform && fan.username === username);
  const at = toApiTime(world.now());
  return (
    known ??
    fans(world).create({
      brandId: account.brandId,
      platform: account.platform,
      external_id: `fan-${username}`,
      username,
      name: null,
      profile_picture_url: null,
      follower_count: 12,
      is_verified: false,
      follows_account: false,
      account_follows_user: false,
      customer_id: null,
      first_seen_at: at,
      last_active_at: at,
    })
  );
}

/**
 * The form has no action, so it is posted to the page's own address, and the fan in its query goes
 * along. The pressed button's value says which act is meant.
 */
const form = (act: string, label: string, field?: unknown, more?: unknown) =>
  html`<form method="post">
    ${more} ${field}
    <button class="quiet" name="act" value="${act}">${label}</button>
  </form>`;

const textField = (label: string) => html`<label>${label} <input name="text" required autocomplete="off" /></label>`;

const shown = ({ type, url }: PostRow["payload"]["media"][number]) =>
  type === "video"
    ? html`<video src="${url}" controls width="160"></video>`
    : html`<img src="${url}" alt="" width="160" />`;

function postCard(world: World, post: PostRow) {
  // Hidden comments are dropped before the last six are taken, so they use up none of the six
  // places.
  const below = comments(world).all((comment) => comment.post_id === Number(post.id) && !comment.is_hidden);
  // Tells the handler which post is meant, since the address names the account and the fan but no
  // post.
  const named = html`<input type="hidden" name="post" value="${post.id}" />`;
  return html`<article>
    ${post.payload.media.map(shown)}
    <p>${post.payload.caption}</p>
    <small>${post.published_at} · ${post.like_count} likes</small>
    ${below.slice(-6).map(
      ({ social_user_id, text, replies }) =>
        html`<p><b>${fans(world).find(social_user_id)?.username}</b> ${text}</p>
          ${replies.map((reply) => html`<p><small>↳ ${reply.text}</small></p>`)}`,
    )}
    ${form("comment", "Comment", textField("Comment"), named)}
    ${post.event_id && form("link", "Open the ticket link", undefined, named)}
  </article>`;
}

/**
 * Without a fan there is only the form to choose one. It is sent by GET, so the chosen name lands
 * in the query, where the handler looks for it on each later request.
 */
function accountPage(world: World, account: AccountRow, fan: FanRow | undefined) {
  const chosen = html`<form>
    <label>
      You are
      <input name="fan" value="${fan?.username}" required list="fans" autocomplete="off" />
    </label>
    <datalist id="fans">
      ${fans(world)
        .all(({ platform }) => platform === account.platform)
        .map(({ username }) => html`<option value="${username}"></option>`)}
    </datalist>
    <button>Go on as this fan</button>
  </form>`;
  if (!fan) return chosen;
  // Only looks for a conversation. One is opened by writeTo, when the fan sends something, so
  // until then the list of messages is empty.
  const conversation = conversationOf(world, account, fan);
  const notes = conversation ? threadOf(world, conversation).notes : [];
  // Newest first. The times are compared as text, which works as long as they share one format
  // with the largest unit first, and each published post must have its published_at.
  const published = posts(world)
    .all((post) => post.account_id === Number(account.id) && post.status === "published")
    .toSorted((a, b) => b.published_at!.localeCompare(a.published_at!));
  // Of the thread's notes only the public ones are shown, the last ten of them. The fan's own
  // stand under the fan's name, and those of any other author under the account's name, as fans
  // would see them.
  return [
    chosen,
    form("follow", fan.follows_account ? "You follow this account" : `Follow ${account.display_name}`),
    html`<article>
      <h2>Messages with ${account.display_name}</h2>
      ${!account.inbox_settings.bridge_enabled && html`<p>Messages to this account don't reach the dashboard.</p>`}
      ${notes
        .filter(({ visibility }) => visibility === "public")
        .slice(-10)
        .map(
          ({ author_role, content }) =>
            html`<p><b>${author_role === "visitor" ? nameOfFan(fan) : account.display_name}</b> ${content}</p>`,
        )}
    </article>`,
    form("message", "Send", textField("Message")),
    form("story_reply", "Reply to the story", textField("Answer to the latest story")),
    form("mention", "Post it", textField("A post of your own that names the account")),
    form("story_mention", "Share it", textField("A story of your own that names the account")),
    published.slice(0, SHOWN_POSTS).map((post) => postCard(world, post)),
  ];
}

export function addFansPage(api: Api): void {
  const { app, world } = api;
  const about = "Comment, write, follow and buy as any fan of the brand's accounts.";
  addOutsidePage(api, { name: "social", title: "Social networks", about }, () =>
    accounts(world)
      .all(isOn)
      .map(
        ({ id, display_name, platform }) =>
          html`<p class="card"><a href="${PATH}/${id}">${display_name} on ${platform}</a></p>`,
      ),
  );

  // One handler both shows the page and carries out the acts. The fan comes from the query in both
  // cases, and an act ends in a redirect.
  app.on(["GET", "POST"], `${PATH}/:id`, async (c) => {
    const account = accounts(world).find(c.req.param("id"));
    if (!account || !isOn(account)) return c.redirect(PATH);
    const username = c.req.query("fan")?.trim().replace(/^@/, "");
    // Runs before the method is looked at, so just viewing the page under a new name already makes
    // that fan.
    const fan = username ? fanNamed(world, account, username) : undefined;
    // A post without a fan changes nothing and gets the form to choose one.
    if (c.req.method === "GET" || !fan)
      return c.html(outsidePage(`${account.display_name} on ${account.platform}`, accountPage(world, account, fan)));

    const { act, text = "", post: postId } = await readForm(c);
    const post = posts(world).find(postId);
    if (act === "follow") follow(world, account, fan);
    else if (act === "link" && post?.event_id) {
      // Logs the referral and tells the listeners; the tap is counted by the link's own address,
      // to which the redirect leads. For post 12 the link's source is "post:12".
      openLink(world, account, fan, Number(post.id));
      return c.redirect(addressOf(world, linkOf(world, `post:${post.id}`, post.event_id)), 303);
    } else if (text.trim()) {
      // Text of nothing but spaces never gets here, and the rest is stored trimmed. A comment also
      // needs a post that is found, while messages and mentions don't.
      if (act === "comment" && post) commentOn(world, post, fan, text.trim());
      if (act === "message" || act === "story_reply") writeTo(world, account, fan, text.trim(), act === "story_reply");
      if (act === "mention" || act === "story_mention") mentionIn(world, act, account, fan, text.trim());
    }
    // The 303 makes the browser fetch the page anew by GET, so reloading it doesn't repeat the
    // act. The username is encoded, as it may hold characters that mean something in a query.
    return c.redirect(`${PATH}/${account.id}?${new URLSearchParams({ fan: fan.username })}`, 303);
  });

  app.get(`${PICTURES_PATH}/:name`, (c) => {
    // The number at the start of the name picks the colour, so a picture looks the same each time.
    // For 8 the hue is 376 % 360 = 16, and the circle's is 56; steps of 47 set neighbouring
    // numbers well apart.
    const hue = (Number.parseInt(c.req.param("name"), 10) * 47) % 360;
    const circle = `<circle cx="540" cy="440" r="220" fill="hsl(${(hue + 40) % 360} 80% 70%)"/>`;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1080 1080"><rect width="1080" height="1080" fill="hsl(${hue || 0} 45% 30%)"/>${circle}</svg>`;
    return c.body(svg, 200, { "Content-Type": "image/svg+xml" });
  });
}
