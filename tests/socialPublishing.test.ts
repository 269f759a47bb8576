/*
 * Checks timed social messages: a carousel that passes from upload through approval to
 * publication, and a campaign that announces its later start. Both tests depend on the world's
 * clock, which the first moves on and the second uses to time a draft. In the first, a curator
 * creates the posts and another signed-in user approves the one that waits.
 */
import { expect, test } from "vitest";
import { HOUR } from "../local-api/clock.ts";
import { USERS } from "../local-api/seed.ts";
import { campaigns } from "../local-api/social/campaigns/campaigns.ts";
import { posts } from "../local-api/social/network/posts.ts";
import { toApiTime } from "../local-api/times.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("a carousel for two accounts is uploaded and timed, waits for approval and goes out", async () => {
  const { world } = dashboard.server;
  // Posts may exist already, so only those added after this count are examined below.
  const before = posts(world).all().length;
  const curator = await dashboard.openSignedIn("/brand/10/social/publish", { email: USERS.socialCurator.email });
  const press = (name: string) => curator.getByRole("button", { name, exact: true }).last().click();
  await press("New post");
  await curator.getByRole("checkbox", { name: "Lantern Hall (@lanternhall) · Instagram" }).check();
  await curator.getByRole("checkbox", { name: "Lantern Hall (@lanternhall) · Facebook" }).check();
  await curator.getByRole("combobox", { name: "Post type" }).click();
  await curator.getByRole("option", { name: "Carousel" }).click();
  // The contents are just the words and no real pictures. The names matter, since they are found
  // again in the stored addresses.
  const files = ["one", "two", "three"].map((name) => ({
    name: `${name}.png`,
    mimeType: "image/png",
    buffer: Buffer.from(name),
  }));
  const uploader = curator.getByRole("dialog").locator("input[type=file][multiple]");
  // One file alone, so that Schedule is refused for want of a second. The others are then added to
  // it, and the remove button numbered 3 shows that all have arrived.
  await uploader.setInputFiles(files.slice(0, 1));
  await curator.getByRole("button", { name: "Remove this photo or video 1" }).waitFor();
  await curator.getByLabel("Caption").fill("Three looks behind the curtain");
  await press("Find the best times");
  await curator.getByRole("button", { name: "Use this time" }).first().click();
  await press("Schedule");
  await curator.getByText("A carousel needs at least 2 photos or videos.").waitFor();
  await uploader.setInputFiles(files.slice(1));
  await curator.getByRole("button", { name: "Remove this photo or video 3" }).waitFor();
  await press("Schedule");
  await curator.getByText("Posts saved. Some of them wait for approval first.").waitFor();

  const created = posts(world).all().slice(before);
  // One press has made a post for each account, and only one of them waits for approval.
  expect(created.map(({ status }) => status)).toEqual(["pending_approval", "scheduled"]);
  expect(created[0]!.payload.media.map(({ url }) => /one|two|three/.exec(url)?.[0])).toEqual(["one", "two", "three"]);

  const owner = await dashboard.openSignedIn("/brand/10/social/work?kind=approval");
  const item = owner.getByRole("row", { name: /Three looks behind the curtain/ });
  await item.getByRole("link", { name: "Open" }).click();
  await owner.getByRole("button", { name: "Approve & schedule" }).click();
  await owner.getByText("Post approved and scheduled.").waitFor();
  // Far enough to pass the suggested time. The records in created are not fetched again, so this
  // relies on the world changing those same objects.
  world.clock.advance(15 * 24 * 3_600_000);
  expect(created.map(({ status }) => status)).toEqual(["published", "published"]);
  expect(dashboard.problems).toEqual([]);
});

test("messages that are timed for later say so before they are started, also far east of Greenwich", async () => {
  const { world } = dashboard.server;
  const [draft] = campaigns(world).all(({ status }) => status === "draft");
  // The plus turns the clock's time into a number of milliseconds, to which three hours can be
  // added.
  draft!.scheduled_at = toApiTime(+world.now() + 3 * HOUR);
  // Tokyo is nine hours ahead of Greenwich. A UTC time mistaken for local time would there be nine
  // hours too early, so a start three hours ahead would seem six hours past.
  const context = await dashboard.browser.newContext({ timezoneId: "Asia/Tokyo" });
  const page = await dashboard.openSignedIn(`/brand/10/social/campaigns?campaign_id=${draft!.id}`, { context });
  await page.getByRole("button", { name: "Start sending" }).click();
  expect(await page.getByText(/^The messages go out /).textContent()).toContain("The messages go out on ");
});
