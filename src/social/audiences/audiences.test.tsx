/*
 * Covers audiences at two levels. The first tests call the parsing, validation and conversion
 * functions directly, with no page; the later ones drive the rendered page or the local API
 * against a simulated world. A page test acts as a user would, then checks either the screen or
 * what the world has stored. Where a build has to finish, the test moves the world's clock forward
 * itself.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { signIn } from "../../../local-api/test-client.ts";
import { mailingLists } from "../../../local-api/messaging/mailing-lists.ts";
import { audiences } from "../../../local-api/social/audiences/audiences.ts";
import {
  audienceDefinitionBody,
  audienceToFormValues,
  changedDefinition,
  formValuesToAudienceDefinition,
  SocialAudience,
  validateAudienceForm,
} from "./audience";

const PAGE = "/brand/10/social/audiences";
const API = "brand/10/social/audiences";

test("an answer with odd fields can be read, and a group without a rule isn't there", () => {
  // Neither 7 nor "archived" is an accepted value, so parsing falls back to "instagram" and
  // "draft" instead of throwing.
  const sent = { id: 1, platform: 7, status: "archived", definition: { engagement: { dm_engaged: false } } };
  expect(parse(SocialAudience, sent)).toMatchObject({ platform: "instagram", status: "draft", definition: {} });
});

/**
 * Form values with a valid name and no rules, so each case below lists just the fields it changes.
 */
const NONE = audienceToFormValues({ name: "Regulars", definition: {} });

// Blank text in a number field means no rule, while "0" and "abc" are errors. Buying nothing
// counts as a rule by itself but clashes with a bought event.
test.each([
  [{}, { rules: "atLeastOneRule" }],
  [{ name: " ", dmEngaged: true }, { name: "nameRequired" }],
  [{ minComments: "0" }, { minComments: "minCommentsInvalid" }],
  [{ minComments: "abc" }, { minComments: "minCommentsInvalid" }],
  [{ minComments: " ", dmEngaged: true }, {}],
  [{ minTotalSpend: "0" }, { minTotalSpend: "minSpendInvalid" }],
  [{ noPurchase: true, hasPurchasedEventId: 101 }, { noPurchase: "noPurchaseConflict" }],
  [{ noPurchase: true }, {}],
])("the form with %j gives %j", (values, errors) => {
  // The whole error object is compared, so `minComments: "0"` must give its own error without
  // `atLeastOneRule` beside it.
  expect(validateAudienceForm({ ...NONE, ...values })).toEqual(errors);
});

test("a definition goes through the form and back, and bought nothing stands alone", () => {
  const sent = {
    engagement: { min_comments: 3, commented_media_external_ids: ["post-1"], influencer_tier: "mid", dm_engaged: true },
    purchase: { has_purchased_event_id: 101, min_total_spend: 49.5 },
  };
  const audience = parse(SocialAudience, { id: 1, definition: sent });
  const values = audienceToFormValues(audience);
  expect(audienceDefinitionBody(formValuesToAudienceDefinition(values))).toEqual(sent);
  // This stops before `audienceDefinitionBody`, which is why the key is still `noPurchase` and not
  // `no_purchase`.
  expect(formValuesToAudienceDefinition({ ...NONE, noPurchase: true })).toEqual({ purchase: { noPurchase: true } });
});

test("a change leaves the rules alone that this page doesn't know", () => {
  const sent = { engagement: { influencer_tier: "mega", min_comments: 3 }, place: { city: "Bristol" } };
  const saved = audienceToFormValues(parse(SocialAudience, { id: 1, definition: sent }));
  // A new name alone gives undefined, not an equal copy of the definition.
  expect(changedDefinition(sent, saved, { ...saved, name: "Other" })).toBeUndefined();
  // Clearing the text removes `min_comments` from the sent definition, while the tier and `place`
  // are carried over as they were.
  expect(changedDefinition(sent, saved, { ...saved, minComments: "", noPurchase: true })).toEqual({
    engagement: { influencer_tier: "mega" },
    place: { city: "Bristol" },
    purchase: { no_purchase: true },
  });
});

test("an audience is made, built, put on a mailing list and deleted", async () => {
  const { world, user } = await openScreen(PAGE);
  await press("New audience");
  const form = await findDialog();
  await fill({ Name: "Buyers of the opening night" }, form);
  await press("Save", form);
  await within(form).findByText("Set at least one rule");
  await choose("Bought tickets for", /Opening Night/, form);
  await press("Save", form);
  await screen.findByText("Audience created");

  // Looked up anew on each use, because the row's content changes as the audience is built and
  // listed.
  const row = () => screen.getByRole("row", { name: /Buyers of the opening night/ });
  await press("Build", row());
  await within(row()).findByText("Building…");
  world.clock.advance(10_000);
  // The clock jump ends the build in the world, but the page must still ask again, so this waits
  // longer than the default second.
  await waitFor(() => expect(within(row()).queryByText("Ready")).not.toBeNull(), { timeout: 8000 });
  expect(audiences(world).all().at(-1)!.size).toBeGreaterThan(5);

  const menu = async (item: string) => {
    await user.click(within(row()).getByRole("button", { name: /More actions/ }));
    // Searched on the whole screen, as an open menu need not sit inside its row.
    await user.click(await screen.findByRole("menuitem", { name: item }));
  };
  await menu("Add to a mailing list");
  await press("Add fans");
  await within(row()).findByText("On a mailing list");
  await menu("Delete");
  await press("Delete", await findDialog());
  await screen.findByText("Audience deleted");
});

test("each audience's mailing list can be told from the others, whatever its script", async () => {
  const api = signIn();
  for (const name of ["常連客", "東京のファン"]) {
    const { id } = (await api.post(API, { name, definition: { engagement: { min_comments: 1 } } })).data;
    await api.post(`${API}/${id}/build`, {});
    // Time must pass between build and sync; it is the same ten seconds after which the page test
    // above sees "Ready".
    api.world.clock.advance(10_000);
    await api.post(`${API}/${id}/sync`, {});
  }
  const slugs = mailingLists(api.world)
    .all()
    .map(({ slug }) => slug);
  // Neither name has a Latin letter to build a slug from, so both fall back to "list" and the
  // second gets a number. The slice skips lists the world already had.
  expect(slugs.slice(-2)).toEqual(["list", "list-2"]);
});

test("a colleague's new rule stays when another is saved, and the same rule changed twice is asked about", async () => {
  const { world, user } = await openScreen(PAGE);
  await user.click(await screen.findByText("Regulars in the comments"));
  const form = await findDialog();
  // Shares the page's world. The form was opened before this patch, so it still holds the old
  // definition when it is saved.
  const colleague = signIn(undefined, world);
  await colleague.patch(`${API}/1`, { definition: { engagement: { min_comments: 5 } } });
  await user.click(within(form).getByRole("checkbox", { name: "Has exchanged messages with you" }));
  await press("Save", form);
  await screen.findByText("Audience saved");
  expect(audiences(world).find(1)!.definition).toEqual({ engagement: { min_comments: 5, dm_engaged: true } });

  await user.click(await screen.findByText("Loud voices"));
  const other = await findDialog();
  // Both sides now change `min_comments`, to 5 here and to 8 in the form, so saving has to ask
  // which one stays.
  await colleague.patch(`${API}/4`, { definition: { engagement: { min_comments: 5 } } });
  await fill({ "Minimum number of comments": "8" }, other);
  await press("Save", other);
  await press("Keep my changes", other);
  await waitFor(() => expect(audiences(world).find(4)!.definition.engagement).toMatchObject({ min_comments: 8 }));
});

test("a build that fails leaves the row as it was", async () => {
  const { failNext } = await openScreen(PAGE);
  failNext("audiences/1/build", { status: 422, message: "Too many at once" });
  const row = await screen.findByRole("row", { name: /Regulars in the comments/ });
  // Taken before the press, since the row changes to being built at once and must come back to
  // this text.
  const before = row.textContent;
  await press("Build again", row);
  await screen.findByText("Too many at once");
  await waitFor(() => expect(screen.getByRole("row", { name: /Regulars in the comments/ }).textContent).toBe(before));
});
