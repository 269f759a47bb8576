/*
 * Plays the activity page against the local API, from the fan's action to what ends up in its
 * store. The first test answers a fresh comment privately and meets the limit of one direct
 * message; the second follows an address to a mention and then looks at messages as a user with
 * fewer rights.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { mentions } from "../../../local-api/social/network/activity.ts";
import { conversations, threadOf } from "../../../local-api/social/network/conversations.ts";
import { signIn } from "../../../local-api/test-client.ts";

const PAGE = "/brand/10/social/activity";

test("a fan's new comment is answered by direct message, once", async () => {
  const { world } = await openScreen(PAGE);
  const body = new URLSearchParams({ act: "comment", post: "1", text: "Is there a cloakroom?" });
  // Posts as a fan from outside, into the same `world` that the open screen reads, so the comment
  // has to reach the page while it is open.
  await signIn(undefined, world).app.request("/_outside/social/1?fan=robin.new", { method: "POST", body });
  // Later steps are kept within this row, as other entries have buttons with the same words.
  const entry = (await screen.findByText("Is there a cloakroom?")).closest("li")!;
  await press("Message", entry);
  await fill({ "Send a direct message": "Yes, beside the bar." }, entry);
  await press("Send message", entry);
  await screen.findByText("Message sent");
  const { notes } = threadOf(world, conversations(world).all().at(-1)!);
  expect(notes.map(({ content }) => content)).toEqual(["Yes, beside the bar."]);

  // The button is still offered after the first message; the refusal comes only on sending.
  await press("Message", entry);
  await fill({ "Send a direct message": "And it's free." }, entry);
  await press("Send message", entry);
  await within(entry).findByText("This comment already has its one direct message");
});

test("a curator answers the mention that the address names, and messages only where they may read them", async () => {
  const { world, user } = await openScreen(`${PAGE}?account_id=1&subject_type=mention&subject_id=1`, {
    as: USERS.socialCurator,
  });
  await press("Reply");
  await fill({ "Reply to mention": "See you soon!" });
  await press("Send reply");
  await waitFor(() => expect(mentions(world).find("1")!.reply?.text).toBe("See you soon!"));
  await press("Back to the list");
  await user.click(await screen.findByRole("tab", { name: "Messages" }));
  // Waits until no comment is left in the rows. Without this the next check could pass on the old
  // list, before the messages have loaded.
  await waitFor(() => expect(screen.queryAllByText("Comment", { selector: "li *" })).toEqual([]));
  expect(screen.queryByRole("link", { name: "Reply" })).toBeNull();
});
