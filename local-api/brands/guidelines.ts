/*
 * Keeps a brand's style guidelines (words, colours, fonts, logos) and serves them to the brand's
 * own people as JSON, to the ticket designer as a short kit, and to outsiders as a web page. All
 * three read the one stored row, which guidelinesOf makes on first use. The web page is found by
 * the token in its link, opens once it is enabled, and may ask for a password. The handlers change
 * the stored row in place and don't add it back.
 */
import { createHash } from "node:crypto";
import { html } from "hono/html";
import { readAttributes, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { newToken } from "../auth/one-time.ts";
import { SHOP_PATH } from "../outside/checkout.ts";
import { outsidePage, readForm } from "../outside/frame.ts";
import { brandFor } from "../rights.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

interface Guidelines {
  identity: Record<string, string>;
  colors: { hex: string; name: string; role: string }[];
  typography: { name: string; use: string; url: string; licence_confirmed: boolean }[];
  logos: { kind: string; url: string }[];
  white_label_email_mode: string | null;
}

/** Kept under the brand's id. */
interface GuidelinesRow extends Guidelines {
  id: string;
  /**
   * The token is made once, with the row, and isn't changed here, since it is both the link and a
   * part of the password's hash. Without a passwordHash the page opens to whoever has the link.
   */
  page: { token: string; enabled: boolean; passwordHash?: string };
}

/**
 * The page has its token from the start but stays closed until somebody enables it.
 */
const blank = (id: string): GuidelinesRow => ({
  id,
  identity: {},
  colors: [],
  typography: [],
  logos: [],
  white_label_email_mode: null,
  page: { token: newToken().slice(0, 24), enabled: false },
});

const guidelines = table<GuidelinesRow>(() => [
  {
    ...blank("10"),
    identity: {
      tagline: "Live music by lamplight",
      about: "An independent hall in Bristol's old town, with a stage for new voices since 1987.",
      tone: "Warm and plain. We write as we speak at the door.",
    },
    colors: [
      { hex: "#b4451f", name: "Ember", role: "primary" },
      { hex: "#f2b134", name: "Lamplight", role: "accent" },
      { hex: "#221c18", name: "Soot", role: "text" },
      { hex: "#faf5ec", name: "Paper", role: "background" },
    ],
    typography: [
      { name: "Georgia", use: "heading", url: "", licence_confirmed: false },
      { name: "Arial", use: "body", url: "", licence_confirmed: false },
    ],
  },
]);

/**
 * Even a read stores the blank row: were it made anew each time, the page's token would differ at
 * every call.
 */
export const guidelinesOf = (world: World, brandId: string): GuidelinesRow =>
  guidelines(world).find(brandId) ?? guidelines(world).add(blank(brandId));

/** What the ticket designer may take from a brand's guidelines. A ticket embeds its fonts, so they need a file. */
export function brandKitOf(world: World, brandId: string) {
  const { logos, typography } = guidelinesOf(world, brandId);
  return {
    logoUrl: (logos.find(({ kind }) => kind === "primary") ?? logos[0])?.url ?? null,
    fonts: typography.map(({ name, url }) => {
      // Judged by the end of the address alone: "/ember.WOFF2" is usable, while an empty url or
      // "/ember.woff2?v=1" is not.
      const usable = /\.(ttf|otf|woff2?)$/i.test(url);
      return { key: `brand:${name.trim().toLowerCase()}`, name, usable, reason: usable ? null : "unreadable" };
    }),
    brandKitPath: `/brand/${brandId}/guidelines`,
  };
}

/**
 * The token serves as salt, so one password gives two brands different hashes.
 */
const hashOf = ({ page }: GuidelinesRow, password = "") =>
  createHash("sha256").update(`${page.token}/${password}`).digest("hex");

const showPage = ({ token, enabled, passwordHash }: GuidelinesRow["page"]) => ({
  token,
  enabled,
  has_password: !!passwordHash,
});
const show = ({ id: _id, page, ...groups }: GuidelinesRow) => ({ data: { ...groups, public_page: showPage(page) } });

const publicView = ({ identity, colors, typography, logos }: Guidelines) =>
  html`<article>${Object.values(identity).map((words) => html`<p>${words}</p>`)}</article>
    <article>
      <h2>Colours</h2>
      ${colors.map(
        ({ hex, name, role }) =>
          html`<p style="border-left: 28px solid ${hex}; padding-left: 8px">${name} ${hex} <small>${role}</small></p>`,
      )}
    </article>
    <article>
      <h2>Typography</h2>
      ${typography.map(({ name, use }) => html`<p>${name} <small>${use}</small></p>`)}
    </article>
    <article>
      <h2>Logos</h2>
      ${logos.map(({ kind, url }) => html`<p><img src="${url}" alt="${kind}" height="64" /></p>`)}
    </article>`;

export function addGuidelinesRoutes({ app, world }: Api): void {
  app.get("/api/brands/:id/guidelines", (c) => c.json(show(guidelinesOf(world, brandFor(c, "brand.view").id))));

  app.put("/api/brands/:id/guidelines", async (c) => {
    const row = guidelinesOf(world, brandFor(c, "brand.manage").id);
    // Groups that weren't sent keep their stored values. Only these five names are taken on, so a
    // body can't replace the row's id or page.
    const { identity, colors, typography, logos, white_label_email_mode } = {
      ...row,
      ...(await readAttributes<Partial<Guidelines>>(c)),
    };
    // Checked before Object.assign touches the row. The pattern takes one or two groups of three
    // digits, so #abc and #aabbcc pass and #abcd fails. A font without a url needs no
    // confirmation. Two logos of kind "primary" make a set of 1 against a length of 2, which is
    // refused.
    refuseFields({
      colors: colors.some(({ hex }) => !/^#([\da-f]{3}){1,2}$/i.test(hex)) && "A colour is written like #1a2b3c",
      typography: typography.some((font) => font.url && !font.licence_confirmed) && "Confirm the font's licence",
      logos: new Set(logos.map(({ kind }) => kind)).size < logos.length && "There is one logo of each kind",
    });
    return c.json(show(Object.assign(row, { identity, colors, typography, logos, white_label_email_mode })));
  });

  app.put("/api/brands/:id/guidelines/public-page", async (c) => {
    const row = guidelinesOf(world, brandFor(c, "brand.manage").id);
    const { enabled, password } = await readAttributes<{ enabled?: boolean; password?: string }>(c);
    if (enabled !== undefined) row.page.enabled = !!enabled;
    // Undefined leaves the password as it was, and an empty one takes it away.
    if (password !== undefined) row.page.passwordHash = password ? hashOf(row, password) : undefined;
    return c.json({ data: showPage(row.page) });
  });

  app.on(["GET", "POST"], `${SHOP_PATH}/brand-guidelines/:token`, async (c) => {
    // A page that is switched off gets the same 404 as an unknown token.
    const [row] = guidelines(world).all(({ page }) => page.enabled && page.token === c.req.param("token"));
    if (!row) return c.html(outsidePage("This page isn't available", ""), 404);
    const title = `${world.brands.find(row.id)?.displayName} brand guidelines`;
    const { password } = await readForm(c);
    // A form not yet answered is hashed as an empty password. That can't match, since an empty
    // password is never stored as a hash.
    if (!row.page.passwordHash || row.page.passwordHash === hashOf(row, password))
      return c.html(outsidePage(title, publicView(row)));
    const question = html`${password !== undefined && html`<p class="card bad">That isn't the password.</p>`}
      <form method="post">
        <label>Password <input type="password" name="password" /></label>
        <button>Open the guidelines</button>
      </form>`;
    return c.html(outsidePage(title, question), password === undefined ? 200 : 403);
  });
}
