/*
 * Builds the tours for rooming lists, ground transport, hotel blocks, team travel, earnings,
 * payouts and commission statements. Some steps get their wording from textsIn, which takes one
 * key; others state a title key and a body key, because the two do not share a stem. The registry
 * loads the module when one of these addresses asks for its tour.
 */
import { above, below, textsIn, walkthrough } from "../walkthrough";

/**
 * One step object placed in both the rooming list and the ground transport tour, so a change here
 * shows in both.
 */
const sendRegularly = below("em-send-regularly", textsIn("eventManagement:walkthroughs.fp10.sendRegularly"));

export const roomingListWalkthrough = walkthrough("em-rooming-list-v1", {
  list: above("em-rooming-list", textsIn("eventManagement:walkthroughs.fp10.rooming")),
  sendRegularly,
});

export const groundTransportWalkthrough = walkthrough("em-ground-transport-v1", {
  panel: above("em-ground-transport", textsIn("eventManagement:walkthroughs.fp10.ground")),
  sendRegularly,
  roster: below("em-transport-roster", textsIn("eventManagement:walkthroughs.c5.roster")),
  plan: below("em-transport-plan", textsIn("eventManagement:walkthroughs.c5.plan")),
  warnings: below("em-transport-warnings", textsIn("eventManagement:walkthroughs.c5.warnings")),
  replans: below("em-transport-replans", textsIn("eventManagement:walkthroughs.c5.replans")),
});

export const hotelBlocksWalkthrough = walkthrough("em-hotel-blocks-v1", {
  card: below("em-hotel-blocks-card", textsIn("eventHotelBlocks:walkthrough.em-hotel-blocks-card")),
});

/**
 * Title and body are chosen apart: teamTravel("search", "tourSearch") gives
 * "organisationTravel:search" and "organisationTravel:tourSearch".
 */
const teamTravel = (title: string, body: string) => ({
  titleKey: `organisationTravel:${title}`,
  bodyKey: `organisationTravel:${body}`,
});

/**
 * The registry lists travel/bookings before travel/:type?, since the latter would also match
 * "bookings" and show the search tour instead.
 */
export const eventTravelWalkthrough = walkthrough("event-travel-v1", {
  filter: below("event-travel-booking-filter", teamTravel("allBookings", "tourBookingsFilter")),
  lists: above("event-travel-booking-lists", teamTravel("teamBookings", "tourList")),
});

export const teamTravelSearchWalkthrough = walkthrough("organisation-travel-v1", {
  search: below("organisation-travel-search", teamTravel("search", "tourSearch")),
  results: above("organisation-travel-results", teamTravel("results", "tourResults")),
  travellers: above("organisation-travel-travellers", teamTravel("travellers", "tourTravellers")),
  booking: above("organisation-travel-booking", teamTravel("booking", "tourBooking")),
  list: above("organisation-travel-list", teamTravel("teamBookings", "tourList")),
});

export const travelEarningsWalkthrough = walkthrough("travel-earnings-v1", {
  panel: below("travel-report-panel", {
    titleKey: "travelReports:earningsTitle",
    bodyKey: "travelReports:earningsDescription",
  }),
});

export const brandTravelPayoutsWalkthrough = walkthrough("brand-travel-payouts-v1", {
  payouts: below("travel-payouts", { titleKey: "travelPayouts:title", bodyKey: "travelPayouts:tourOverview" }),
  bookings: below("travel-payout-bookings", {
    titleKey: "travelPayouts:booking",
    bodyKey: "travelPayouts:tourBookings",
  }),
});

export const travelStatementsWalkthrough = walkthrough("travel-commission-statements-v1", {
  statements: below("commission-statements", {
    titleKey: "travelStatements:title",
    bodyKey: "travelStatements:tourOverview",
  }),
  match: below("commission-match", {
    titleKey: "travelStatements:reviewBooking",
    bodyKey: "travelStatements:tourMatch",
  }),
});
