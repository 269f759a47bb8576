/*
 * Opens the social home page against a local world and checks what different users see there. The
 * tests change or address the same `World` that the screen uses, so an expected number or text
 * follows from the data set up just before. Redirects and live news arrive after the first render,
 * which is why the tests wait for them.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { posts } from "../../../local-api/social/network/posts.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

test("home shows the period's figures and leads to the accounts that need somebody", async () => {
  await openScreen("/brand/10/social");
  await screen.findByText("Interactions");
  // The footer appears on a tile only when its change is known, so more than two of them means
  // that at least three tiles have something to compare with.
  expect(screen.getAllByText("vs the previous 28 days").length).toBeGreaterThan(2);
  // The link's name joins account, platform and token health, so this also checks that the three
  // are read out as one.
  const account = await screen.findByRole("link", { name: "@winterlightsbristol Instagram · Reconnect soon" });
  expect(account.getAttribute("href")).toBe("/brand/10/social/accounts");
});

test("home tells whoever may publish how many posts didn't go out", async () => {
  const world = new World();
  // Counted before a draft is turned into a failed post, hence the `+ 1` in the expected text. The
  // page must be opened after the change to load the new count.
  const failed = posts(world).all(({ status }) => status === "failed");
  posts(world).change(posts(world).all(({ status }) => status === "draft")[0]!.id, { status: "failed" });
  await openScreen("/brand/10/social", { world });
  const news = await screen.findByRole("link", { name: `Posts that didn't go out: ${failed.length + 1}` });
  expect(news.getAttribute("href")).toBe("/brand/10/social/publish?status=failed");
});

test("what a fan does shows on home by itself", async () => {
  const { world } = await openScreen("/brand/10/social");
  await screen.findByText("What fans did last");
  const body = new URLSearchParams({ act: "message", text: "Is there a cloakroom?" });
  // The request goes to the same world as the open screen. The page isn't reloaded afterwards, so
  // the message can only appear through the page's own updating.
  await signIn(undefined, world).app.request("/_outside/social/1?fan=robin.new", { method: "POST", body });
  await screen.findByText("Is there a cloakroom?");
});

test("who has only some sections starts with the first of them, and can't open others", async () => {
  await openScreen("/brand/10/social", { as: USERS.socialLimitedStats });
  // The redirect follows the render, so the address is polled until it changes.
  await waitFor(() => expect(location.pathname).toBe("/brand/10/social/fans"));
  await openScreen("/brand/10/social/publish", { as: USERS.socialStats });
  await screen.findByText("Permission Denied");
});
