/*
 * Keeps the people whom cards are issued to, and the routes that list, add, change and remove
 * them. A holder's details sit in one flat record of strings, and toAnswer groups them into a name
 * and two addresses. Adding and updating share checkedValues, which merges what was sent into the
 * earlier details and checks the result as a whole. Holders are tied to cards by id: issuing reads
 * their status and type, and removal is refused while one of their cards is open.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { table } from "../../table.ts";
import { toApiDay, toIso } from "../../times.ts";
import { BANK, bankFor, SEEDED } from "../account.ts";
import { checkConsent, type SentConsent } from "../consents.ts";
import { requireSca } from "../security.ts";
import { bankPage, bankRefusal, oncePerRequestId, refuseInvalid } from "../wire.ts";
import { cards, isOpen } from "./card-record.ts";

const ADDRESS = ["street_address", "city", "state", "postcode", "country_code"];
const IDENTITY = ["first_name", "last_name", "date_of_birth", ...ADDRESS];
/**
 * The postal address uses the same names with "postal_" in front. Names outside this list are
 * ignored when details are sent.
 */
const FIELDS = ["email", "mobile_number", ...IDENTITY, ...ADDRESS.map((name) => `postal_${name}`)];

type Values = Record<string, string | undefined>;

interface CardholderRow {
  id: string;
  brandId: string;
  type: "INDIVIDUAL" | "DELEGATE";
  status: "READY" | "PENDING" | "DISABLED";
  /**
   * Keyed by the names in FIELDS.
   */
  values: Values;
  createdAt: number;
  updatedAt: number;
  /** What goes wrong at the bank with this holder's next card of a bulk issue. */
  mishap?: "CARD_ISSUE_FAILED" | "CARD_ISSUE_UNCONFIRMED";
}

// prettier-ignore
const NAMES = [
  "Mara Lindqvist", "Tobias Okafor", "Nadia Rahman", "Box Office", "Wren Ashby", "Yusuf Demir", "Zoe Hartley",
  "Aled Morgan", "Bea Castillo", "Callum Reid", "Dara Nolan", "Elif Kaya", "Femi Adeyemi", "Greta Holm", "Hugo Marsh",
  "Isla Brodie", "Jonas Weber", "Kemi Bello", "Leo Santos", "Mina Park", "Noor Haddad", "Otis Clarke", "Priya Nair",
  "Quinn Foley", "Rosa Bianchi", "Sami Virtanen", "Tess Whitlock", "Uma Desai", "Vik Sorensen", "Will Trent",
  "Xena Doukas", "Yara Mansour",
];
/**
 * Keyed by full name, so a name changed in NAMES must be changed here as well.
 */
const ODD_ONES: Record<string, Partial<CardholderRow>> = {
  "Box Office": { type: "DELEGATE" },
  "Wren Ashby": { status: "PENDING" },
  "Yusuf Demir": { status: "DISABLED" },
  "Zoe Hartley": { mishap: "CARD_ISSUE_UNCONFIRMED" },
  "Otis Clarke": { mishap: "CARD_ISSUE_FAILED" },
};

export const cardholders = table<CardholderRow>((world) =>
  NAMES.map((name, place) => {
    const [first = "", last = ""] = name.split(" ");
    // Only the first two take their last name from a user with the same first name; if there is
    // none, they keep the one in NAMES.
    const own = world.users.all(({ firstName }) => place < 2 && firstName === first)[0];
    // The first four date from the start of the seeded history. The rest follow a day apart: place
    // 4 was added 56 days before the start, place 31 only 29.
    const createdAt = world.startedAt.getTime() - (place < 4 ? SEEDED.days : 60 - place) * DAY;
    const values = {
      email: `${first.toLowerCase()}@lanternhall.example`,
      mobile_number: `+4477009001${String(place).padStart(2, "0")}`,
      first_name: first,
      last_name: own?.lastName ?? last,
      date_of_birth: `${1970 + place}-04-12`,
      street_address: `${place + 1} Harbour Road`,
      city: "Bristol",
      postcode: "BS1 5TY",
      country_code: "GB",
    };
    const usual = { brandId: SEEDED.brandId, type: "INDIVIDUAL", status: "READY" } as const;
    return { ...usual, id: `holder_${place + 1}`, values, createdAt, updatedAt: createdAt, ...ODD_ONES[name] };
  }),
);

export const nameOf = ({ values }: CardholderRow) => `${values.first_name} ${values.last_name}`;

/**
 * An address without a street counts as absent and is answered as null.
 */
const addressOf = (values: Values, prefix = "") =>
  values[`${prefix}street_address`] ? Object.fromEntries(ADDRESS.map((name) => [name, values[prefix + name]])) : null;

const toAnswer = ({ id, type, status, values, createdAt, updatedAt }: CardholderRow) => ({
  cardholder_id: id,
  type,
  status,
  email: values.email,
  mobile_number: values.mobile_number,
  individual: {
    name: { first_name: values.first_name, last_name: values.last_name },
    date_of_birth: values.date_of_birth,
  },
  address: addressOf(values),
  postal_address: addressOf(values, "postal_"),
  created_at: toIso(createdAt),
  updated_at: toIso(updatedAt),
});

type Sent = Record<string, unknown> & { request_id?: string; consent?: SentConsent };

export function addCardholders({ app, world }: Api): void {
  const path = `${BANK}/cardholders`;
  const holdersOf = (brandId: string) => cardholders(world).all((each) => each.brandId === brandId);

  // A holder of another brand is answered like one that doesn't exist.
  function holderFor(c: Context, intent?: "manage") {
    const { brand } = bankFor(c, intent);
    const holder = cardholders(world).find(c.req.param("id"));
    if (holder?.brandId !== brand.id) throw bankRefusal(404, "CARDHOLDER_NOT_FOUND", "There is no such cardholder");
    return holder;
  }

  // On an update, only the names present in the request replace earlier values. One sent as null
  // or blank becomes an empty string, which clears an optional detail and is refused for a
  // required one.
  function checkedValues(sent: Sent, earlier: Values = {}): Values {
    const given = FIELDS.filter((name) => name in sent).map((name) => [name, String(sent[name] ?? "").trim()]);
    const values: Values = { ...earlier, ...Object.fromEntries(given) };
    // Everything but the state and the postal address is required.
    const needed = ["email", "mobile_number", ...IDENTITY].filter((name) => name !== "state");
    // Has to come before the age check, which relies on a date of birth being there.
    refuseInvalid(Object.fromEntries(needed.map((name) => [name, !values[name] && "This is required"])));
    // Moves the date of birth on by 18 years and compares it with today as text: 2006 becomes
    // 2024. The 18th birthday itself is accepted.
    const adultSince = values.date_of_birth!.replace(/^\d{4}/, (year) => String(Number(year) + 18));
    refuseInvalid({ date_of_birth: adultSince > toApiDay(world.now()) && "A cardholder must be 18 or older" });
    // Consent is needed when a name, the date of birth or the home address is sent, even if its
    // value is unchanged. A new email address, phone number or postal address alone doesn't ask
    // for it. The country is taken from the merged values, so it may be the earlier one.
    if (IDENTITY.some((name) => name in sent)) checkConsent(world, "cardholder", values.country_code!, sent.consent);
    return values;
  }

  app.get(path, (c) => {
    const { brand } = bankFor(c);
    requireSca(c, brand.id);
    const found = holdersOf(brand.id).toSorted((a, b) => nameOf(a).localeCompare(nameOf(b)));
    return c.json(bankPage(c, found, toAnswer, "pageFromZero"));
  });

  app.get(`${path}/:id`, (c) => c.json({ cardholder: toAnswer(holderFor(c)) }));

  app.post(path, async (c) => {
    const brandId = bankFor(c, "manage").brand.id;
    const sent = await readAttributes<Sent>(c);
    // With the checks inside the callback, a repeated request gets its first result and doesn't
    // run into its own email address.
    const made = oncePerRequestId(c, sent, () => {
      const values = checkedValues(sent);
      // Compared without regard to case, and only within the brand.
      const isTaken = holdersOf(brandId).some(
        (each) => each.values.email?.toLowerCase() === values.email?.toLowerCase(),
      );
      refuseInvalid({ email: isTaken && "Another cardholder has this email address" });
      const times = { createdAt: world.now().getTime(), updatedAt: world.now().getTime() };
      return cardholders(world).create({ brandId, type: "INDIVIDUAL", status: "READY", values, ...times });
    });
    return c.json({ cardholder: toAnswer(made) }, 201);
  });

  app.post(`${path}/:id/update`, async (c) => {
    const holder = holderFor(c, "manage");
    // If a check refuses, nothing has been assigned yet and the holder keeps the earlier details
    // and time.
    holder.values = checkedValues(await readAttributes<Sent>(c), holder.values);
    holder.updatedAt = world.now().getTime();
    return c.json({ cardholder: toAnswer(holder) });
  });

  app.delete(`${path}/:id`, (c) => {
    const { id } = holderFor(c, "manage");
    // Closed, lost and expired cards don't stand in the way. They keep the id of the removed
    // holder, so code that looks a holder up from a card must cope with finding none.
    if (cards(world).all((card) => card.cardholder_id === id && isOpen(card)).length)
      throw bankRefusal(409, "CARDHOLDER_HAS_CARDS", "Cancel this cardholder's cards first");
    return c.json({ deleted: cardholders(world).remove(id) });
  });
}
