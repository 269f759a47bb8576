/*
 * Checks the way from a stored view through the form's values to the payload, and the form's
 * validation. All but the new-view test start from one stored view and lay single changes over it.
 */
import { expect, test } from "vitest";
import {
  toViewPayload,
  toViewValues,
  validateAlternativeView,
  type AlternativeViewFormValues,
} from "./alternative-view";

const event = { id: "7", owner: { id: "10", displayName: "Lantern Hall" }, descriptions: { en: "Main" } };
/**
 * The latitude comes as text under `venueLatitude`, which exercises both the second name and the
 * conversion to a number.
 */
const stored = toViewValues(event, {
  viewId: "1",
  slug: "late-show",
  venue: {
    displayName: "Annex",
    venueStreet: "Quay Street",
    country: "France",
    venueLatitude: "51.5",
    venueHidden: true,
  },
  descriptions: { en: "Late", fr: "Tard" },
});
const sent = (change: Partial<AlternativeViewFormValues>) => toViewPayload({ ...stored, ...change }, event).attributes;

test("a stored view opens with its overrides checked and goes back as it came", () => {
  expect(stored).toMatchObject({ venueDetailsCheck: true, titleCheck: false, street: "Quay Street", latitude: 51.5 });
  expect(sent({})).toMatchObject({
    title: null,
    venue: { displayName: "Annex", street: "Quay Street", flagHidden: true },
    descriptions: { en: "Late", fr: "Tard" },
  });
});

test("a new view of an event described in one other language begins with that text", () => {
  // The empty `en` doesn't count, so `de` is the language whose check is already on. Checking the
  // part is then enough to send its text.
  const descriptions = { en: "", de: "Wir brauen" };
  const view = toViewValues({ ...event, descriptions });
  expect(toViewPayload({ ...view, descriptionsCheck: true, descriptions }, event).attributes.descriptions).toEqual({
    en: null,
    de: "Wir brauen",
  });
});

test("what is unchecked goes as null, whatever its fields hold", () => {
  // The set shrinks the venue to its distinct values, so a single field left filled would fail
  // this.
  expect(new Set(Object.values(sent({ venueDetailsCheck: false }).venue))).toEqual(new Set([null]));
  expect(sent({ descriptionChecks: { en: true, fr: false } }).descriptions).toEqual({ en: "Late", fr: null });
  expect(sent({ descriptionsCheck: false }).descriptions).toEqual({ en: null, fr: null });
  // `eventLogoCheck` is still off here, which outweighs the other two values.
  expect(sent({ titleReplacementImage: "/logo.png", useImageInsteadOfTitle: true }).titleReplacementImage).toBeNull();
});

// No `t` is passed, so the errors are message keys, and `toEqual` also fails on an extra error.
test.each<[Partial<AlternativeViewFormValues>, Record<string, string>]>([
  [{ titleCheck: true }, { title: "common:required" }],
  [{ country: "Atlantis" }, { country: "validation.countryNotSupported" }],
  [{ country: "Atlantis", venueDetailsCheck: false }, {}],
  [{ slug: "a b" }, { slug: "validation.slugInvalid" }],
  [{ dateCheck: true, startDate: "2030-01-01T10:00:00" }, { endDate: "common:required" }],
])("a view with %o has the errors %o", (change, errors) => {
  expect(validateAlternativeView({ ...stored, ...change })).toEqual(errors);
});
