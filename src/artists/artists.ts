/*
 * Translates bookings between the server's form and the one used on the screens. On reading,
 * `SentBooking` checks the answer, then `ArtistBooking` renames some fields and turns the fee,
 * deposit and balance from minor units into major ones. On writing, `toBody` goes the other way,
 * so a field renamed or converted in one direction needs the same change in the other. The
 * `artists` collection ties both together.
 */
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { field, flag, id, list, number, oneOf, optional, parse, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { collection } from "@/workspace/collection";
import { EM_MODULES, moduleToServer } from "@/workspace/modules";

/**
 * The quantity falls back to 1. The same shape serves the technical, hospitality and catering
 * lists, which `toBody` sends back unchanged.
 */
const Requirement = record({ quantity: numberOr(1), item: text });

/**
 * `as const` keeps the three words as literal types, so the parser below accepts exactly these.
 */
export const MODULE_STATUSES = ["not_started", "in_progress", "done"] as const;
const moduleStatus = oneOf(...MODULE_STATUSES);
/**
 * `toBody` looks up a status here for each entry of `EM_MODULES`, so a module added there needs a
 * key here too.
 */
const ModuleStatus = record({
  finance: moduleStatus,
  technical: moduleStatus,
  hospitality: moduleStatus,
  catering: moduleStatus,
  travelAndAccommodation: moduleStatus,
  other: moduleStatus,
});

/**
 * Read but not written: `toBody` has no entry for it, so saving an artist doesn't send it.
 */
const FilmmakerProfile = record({
  bio: text,
  /** "Director", "Writer" and so on. */
  filmCredits: list(text),
  filmsAtFestival: list(text),
  highestPremiereStatus: optional(text),
  juryRole: optional(text),
  industryBadge: optional(text),
});

/**
 * The honorarium stays in cents and has a currency of its own; the conversion in `ArtistBooking`
 * leaves it alone. Like the filmmaker's profile, this one isn't part of `toBody`.
 */
const SpeakerProfile = record({
  bio: text,
  socialHandles: list(record({ platform: text, handle: text })),
  /** The items of the programme that they give. */
  sessionIds: list(text),
  slidesStatus: optional(text),
  avRequirements: text,
  honorariumCents: number,
  honorariumCurrency: text,
});

/**
 * The booking before renaming. Fields that `ArtistBooking` doesn't take out below reach the
 * screens under these names.
 */
const SentBooking = record({
  id,
  displayName: text,
  participantKind: textOr("artist"),
  performanceType: text,
  performanceDate: text,
  venueName: text,
  capacity: text,
  setTime: text,
  setDurationMinutes: optional(number),
  feeAmountCents: number,
  feeCurrency: textOr("GBP"),
  depositAmountCents: number,
  depositDueDate: text,
  balanceAmountCents: number,
  balanceDueDate: text,
  travelPartySize: optional(number),
  guestListCount: number,
  accommodationRequirements: text,
  flightRequirements: text,
  groundTransportRequirements: text,
  accommodationId: optional(text),
  customAccommodation: text,
  selfArrangedAccommodation: flag,
  checkInDate: optional(text),
  checkOutDate: optional(text),
  technicalRequirements: list(Requirement),
  hospitalityRider: list(Requirement),
  cateringRequirements: list(Requirement),
  billingTarget: text,
  specialConditions: text,
  /** How far the team is with each part of the work. */
  moduleStatus: ModuleStatus,
  primaryContactName: optional(text),
  primaryContactEmail: optional(text),
  primaryContactPhone: optional(text),
  filmmakerProfile: optional(FilmmakerProfile),
  speakerProfile: optional(SpeakerProfile),
  version: number,
});

/**
 * The fields named in the destructuring are those that get a new name or unit; the rest pass
 * through in `booking`. One that is renamed below but not taken out here would appear under both
 * names.
 */
const ArtistBooking = field((value) => {
  const {
    displayName,
    performanceDate,
    venueName,
    setDurationMinutes,
    feeAmountCents,
    feeCurrency,
    depositAmountCents,
    balanceAmountCents,
    guestListCount,
    billingTarget,
    specialConditions,
    ...booking
  } = parse(SentBooking, value);
  // One currency, the fee's, holds for the three amounts, and it is needed to know how many
  // decimals there are. In GBP, 150000 becomes 1500.
  const major = (cents: number) => Number(minorToDecimal(cents, feeCurrency));
  // A set of 90 minutes becomes "90 min", which `toBody` parses back to 90. No duration, or 0,
  // becomes "" and goes back as null.
  return {
    ...booking,
    name: displayName,
    date: performanceDate,
    venue: venueName,
    setDuration: setDurationMinutes ? `${setDurationMinutes} min` : "",
    performanceFeeCurrency: feeCurrency,
    // In major units, as nowhere else.
    performanceFeeAmount: major(feeAmountCents),
    depositAmount: major(depositAmountCents),
    balanceAmount: major(balanceAmountCents),
    guestList: guestListCount,
    billing: billingTarget,
    specialClauses: specialConditions,
  };
});
/** An artist, or whoever else appears at the event. */
export type ArtistBooking = Infer<typeof ArtistBooking>;

export const artists = collection({
  path: "talent-bookings",
  kind: "talent_booking",
  of: ArtistBooking,
  // Empty text is sent as null. Durations and capacity are free text here, so the leading whole
  // number is taken: "90 min" gives 90, while "TBC", "" and 0 give null. Amounts go back to minor
  // units with the same currency that they were read with, and the module names are turned into
  // the server's.
  toBody: (artist) => ({
    display_name: artist.name,
    participant_kind: artist.participantKind,
    performance_type: artist.performanceType || null,
    performance_date: artist.date || null,
    venue_name: artist.venue || null,
    set_time: artist.setTime || null,
    set_duration_minutes: Number.parseInt(artist.setDuration, 10) || null,
    fee_amount_cents: decimalToMinor(artist.performanceFeeAmount, artist.performanceFeeCurrency),
    fee_currency: artist.performanceFeeCurrency || null,
    deposit_amount_cents: decimalToMinor(artist.depositAmount, artist.performanceFeeCurrency),
    deposit_due_date: artist.depositDueDate || null,
    balance_amount_cents: decimalToMinor(artist.balanceAmount, artist.performanceFeeCurrency),
    balance_due_date: artist.balanceDueDate || null,
    travel_party_size: artist.travelPartySize,
    accommodation_requirements: artist.accommodationRequirements || null,
    flight_requirements: artist.flightRequirements || null,
    ground_transport_requirements: artist.groundTransportRequirements || null,
    accommodation_id: toServerId(artist.accommodationId),
    custom_accommodation: artist.customAccommodation || null,
    self_arranged_accommodation: artist.selfArrangedAccommodation,
    check_in_date: artist.checkInDate,
    check_out_date: artist.checkOutDate,
    guest_list_count: artist.guestList,
    billing_target: artist.billing || null,
    special_conditions: artist.specialClauses || null,
    capacity: Number.parseInt(artist.capacity, 10) || null,
    technical_requirements: artist.technicalRequirements,
    hospitality_rider: artist.hospitalityRider,
    catering_requirements: artist.cateringRequirements,
    module_status: Object.fromEntries(
      EM_MODULES.map((module) => [moduleToServer(module), artist.moduleStatus[module]]),
    ),
    primary_contact_name: artist.primaryContactName,
    primary_contact_email: artist.primaryContactEmail,
    primary_contact_phone: artist.primaryContactPhone,
  }),
  label: "eventManagement:records.artist",
  nameOf: ({ name }) => name,
  refersTo: { accommodation: ["accommodationId", "checkInDate", "checkOutDate"] },
});
