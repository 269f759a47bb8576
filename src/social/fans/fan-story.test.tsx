/*
 * Checks how a fan story is read, how its money is written and who sees the customer in it. The
 * first tests call `readFanStory` and `storyMoney` directly with made-up answers, and the last one
 * opens the comments screen against local data under two roles.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { findDialog, openScreen, press } from "@/test/screen";
import { ordersOfBrand } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { comments } from "../../../local-api/social/network/comments.ts";
import { fans } from "../../../local-api/social/network/fans.ts";
import { readFanStory, storyMoney } from "./fan-story";

/**
 * A minimal answer about fan 7. `more` is spread last, so a case can replace `fan` or the version
 * as well as add parts.
 */
const answer = (more: object = {}) => ({ schema_version: 1, fan: { social_user_id: 7 }, ...more });

test("an answer about another fan, of another form or with too much is refused", () => {
  const refused: [object, string][] = [
    [{ schema_version: 1 }, "Invalid fan story response"],
    [answer({ schema_version: 2 }), "Unsupported fan story schema version"],
    [answer({ fan: { social_user_id: 8 } }), "Fan story response did not match the requested fan"],
    [answer({ story: { items: Array(51).fill({}) } }), "Fan story page exceeded the supported size"],
  ];
  // Fan 7 is asked for each time, so the answer about fan 8 fails on the mismatch alone. The 51
  // items are one above the limit.
  for (const [sent, message] of refused) expect(() => readFanStory(sent, 7)).toThrow(message);
});

test("what can't be read is left out of a story, and the rest stays", () => {
  const story = readFanStory(
    answer({
      identity: { state: "linked", customer_id: 0, display_name: "Ana" },
      story: {
        has_more: true,
        items: [
          { kind: "comment", id: "order:1" },
          { kind: "poem", id: "poem:1" },
          { kind: "order", id: "order:1", destination: { section: "order", filters: { event_id: 101 } } },
        ],
      },
      available_actions: ["link_it", "Link", "a-b", ...Array(30).fill("x")],
    }),
  );
  // The comment goes because its id starts with `order:`, and the poem because its kind is
  // unknown. The order stays, but its destination lacks an `order_id` and so becomes null.
  expect(story.story.items.map(({ id, destination }) => [id, destination])).toEqual([["order:1", null]]);
  // Customer id 0 isn't positive, so "linked" can't stand and the name "Ana" is dropped with it.
  expect(story.identity).toEqual({ state: "not_permitted", customerId: null, displayName: "" });
  // More pages are claimed without a cursor to fetch them, so `hasMore` turns false. Of the action
  // names, "Link" and "a-b" don't fit the pattern, and the 31 left are cut to 20.
  expect([story.story.hasMore, story.availableActions.length]).toEqual([false, 20]);
});

test.each([
  ["-123456", "GBP", "-£1,234.56"],
  ["5", "GBP", "£0.05"],
  ["5", "JPY", "JP¥5"],
  ["5.5", "GBP", ""],
  ["5", "gbp", ""],
])("%s minor units of %s are written %s", (netMinor, currency, written) => {
  // The gross amount is left empty, so the net amount alone decides the result. Yen have no
  // smaller unit, which is why 5 stays 5 while 5 pence become £0.05.
  expect(storyMoney({ netMinor, grossMinor: "", currency }, getFormat("en-GB"))).toBe(written);
});

test("a comment leads to its fan's story, which names the customer only to those who have customers", async () => {
  const page = "/brand/10/social/comments?account_id=1&comment_id=4";
  const { world, user } = await openScreen(page);
  const fan = fans(world).find(comments(world).find("4")!.social_user_id)!;
  // The comment's author is tied to a customer who has an order with brand 10, so that an order
  // appears in the story.
  fan.customer_id = Number(ordersOfBrand(world, "10")[0]!.customerId);
  const openStory = async () => {
    await user.click(await screen.findByRole("button", { name: /More actions/ }));
    await user.click(await screen.findByRole("menuitem", { name: /^Fan story/ }));
    return within(await findDialog());
  };
  const story = await openStory();
  await story.findByText("In your customer list");
  await story.findAllByText("Order");
  await press("Close", await findDialog());

  // The same world is opened again, so the link and the order are still there and only the role
  // differs.
  await openScreen(page, { world, as: USERS.socialCurator });
  const curators = await openStory();
  await curators.findByText("Your role doesn't include customers");
  expect(curators.queryByText("Order")).toBeNull();
});
