/*
 * Opens the promoters screen of a brand the way a user would and checks what can be read there:
 * converted currencies, figures kept after a failed load, money units, insights and the refusal of
 * a promoter. Some tests set the report's answer through answerWith before the screen opens, while
 * another makes later requests fail with failNext. The wording of an insight of unknown type is
 * checked by calling describePromoterInsight directly, after a screen has been opened and awaited.
 */
import { screen, within } from "@testing-library/react";
import { getI18n } from "react-i18next";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { getFormat } from "@/kernel/format/useFormat";
import { findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { describePromoterInsight } from "./describe-insight";
import { PromoterInsight } from "./promoter-report";

test("the report names a currency that it converted, opens a member, and keeps its figures when others fail", async () => {
  const { user, failNext } = await openScreen("/brand/10/promoters");
  await screen.findByText(/Includes JPY converted/);
  await user.click(within(screen.getByRole("table")).getByText("Ines Ferreira"));
  await within(await findDialog()).findByText("Results by event");
  await user.keyboard("{Escape}");

  // The failures are set up before the period changes, so that the request for the new period
  // meets them while the first results are already on the page.
  failNext("period=30d", { times: 2 });
  await user.click(screen.getByRole("combobox", { name: "Time period" }));
  await user.click(await screen.findByRole("option", { name: "Last 30 days" }));
  await screen.findByText(/These are the previous results/);
  // The selector limits the match to the inside of a table, so the name must still stand in a row
  // and not merely somewhere on the page.
  expect(screen.getByText("Ines Ferreira", { selector: "table *" })).toBeDefined();
  await press("Try again");
  await expect.poll(() => screen.queryByText(/These are the previous results/), { timeout: 10_000 }).toBeNull();
});

test("revenue comes in minor units", async () => {
  // 545533 minor units of GBP are 5455.33 pounds, hence £5,455.33. Many fields are left out here,
  // so the record has to cope with their absence.
  const promoters = { reporting_currency: "GBP", totals: { revenue: 545533 }, members: [{ customer_id: 1 }] };
  await openScreen("/brand/10/promoters", {
    before: ({ answerWith }) => answerWith("relationships/promoters", { data: { promoters } }),
  });
  await screen.findByText("£5,455.33");
});

test("an insight has its figures beside its other fields, or in a record of their own", async () => {
  // Both shapes must lead to the same sentence: a share of 0.25 reads as 25%, followed by 12 of
  // 48.
  const figures = { tickets: 12, brand_tickets: 48, share: 0.25 };
  const insights = [
    { type: "attributed_share", ...figures },
    { type: "attributed_share", figures },
  ];
  await openScreen("/brand/10/promoters", {
    before: ({ answerWith }) =>
      answerWith("relationships/promoters", { data: { promoters: { members: [{ customer_id: 1 }], insights } } }),
  });
  expect(await screen.findAllByText(/^25% of the tickets sold .*: 12 of 48\.$/)).toHaveLength(2);
});

test("a scope without its choice waits", async () => {
  const { sent } = await openScreen("/brand/10/promoters?scope=events");
  await screen.findByText(/Choose the events above/);
  // The hint is awaited first, because an empty list of requests right after opening would prove
  // nothing.
  expect(sent("GET /api/brands/10/relationships/promoters")).toEqual([]);
});

test("an insight of an unknown type still says whom it is about", async () => {
  await openScreen("/brand/10/promoters?scope=events");
  await screen.findByText(/Choose the events above/);
  // Only ids 1 to 4 have a name, so id 9 below stands for a member who can't be named.
  const members = new Map(["1", "2", "3", "4"].map((id) => [id, { firstName: `N${id}`, lastName: "" }]));
  const bodyOf = (memberIds: string[], memberCount: number) =>
    describePromoterInsight(
      getI18n().t,
      parse(PromoterInsight, { type: "new", memberIds, memberCount }),
      members,
      getFormat(),
      90,
    ).body;
  // With a count of 5, three names are written out and the remaining two are counted, N4 among
  // them. When no id has a name, the count of 7 is given instead. No ids and a count of 0 mean the
  // whole team.
  expect([bodyOf(["1", "2", "3", "4", "9"], 5), bodyOf(["9"], 7), bodyOf([], 0)]).toEqual([
    "This concerns N1, N2, N3 and 2 others.",
    "This concerns 7 team members.",
    "This is about your whole team, not one person.",
  ]);
});

test("a promoter is refused", async () => {
  await openScreen("/brand/10/promoters", { as: USERS.promoter });
  await screen.findByText(/permission denied/i);
});
