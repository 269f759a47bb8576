// What only some kinds of event have.

const createdAt = new Date().toISOString();

/**
 * Each row is company, contact and category, in the order that `exhibitorsFor` unpacks. Both lists
 * have four rows because tiers and booth sizes are looked up by position: a fifth company would
 * get undefined for both.
 */
const COMPANIES = {
  conference: [
    ["Brightwell Systems", "Hana Weiss", "Cloud platforms"],
    ["Fernhill Analytics", "Marco Dias", "Data tools"],
    ["Tallis & Crane", "Ines Roth", "Consulting"],
    ["Pocketforge", "Joe Lindley", "Developer tools"],
  ],
  convention: [
    ["Moonquill Press", "Tessa Vane", "Comics"],
    ["Dicewright Guild", "Arlo Finch", "Board games"],
    ["Velvet Armoury", "Mina Sato", "Costumes"],
    ["Inkling Studio", "Rae Morton", "Prints"],
  ],
} as const;

/** A convention's stands go before those of a conference. */
export function exhibitorsFor(verticals: string[]): object[] {
  // Searches the fixed pair and not `verticals`, so the order in which an event names its kinds
  // has no effect. An event that is both gets one set of companies, not a mixture.
  const kind = (["convention", "conference"] as const).find((vertical) => verticals.includes(vertical));
  if (!kind) return [];
  const tiers = ["platinum", "gold", "silver", "startup"];
  return COMPANIES[kind].map(([companyName, contactName, category], place) => {
    // The first three have confirmed, with booths A1 to A3, a finished setup and a signed
    // agreement. The fourth is pending and its booth is null.
    const isConfirmed = place < 3;
    const domain = `${companyName.toLowerCase().replaceAll(/\W+/g, "")}.example`;
    // The "c" keeps the ids of the two sets apart: exh-1 at a conference, exh-c1 at a convention.
    // A website is given to the first company alone, as `place` is 0, and so falsy, just there.
    return {
      id: `exh-${kind === "convention" ? "c" : ""}${place + 1}`,
      companyName,
      contactName,
      contactEmail: `${contactName.split(" ")[0]!.toLowerCase()}@${domain}`,
      tier: tiers[place],
      status: isConfirmed ? "confirmed" : "pending",
      boothNumber: isConfirmed ? `A${place + 1}` : null,
      boothSqm: [36, 24, 12, 6][place],
      category,
      setupConfirmed: isConfirmed,
      agreementSigned: isConfirmed,
      website: place ? null : `https://${domain}`,
      createdAt,
    };
  });
}

/**
 * The order counts: `filmsFor` makes the ids from the position, and `participantsFor` names film-1
 * and film-4. It also decides the status, so new films belong at the end.
 */
const FILMS = [
  {
    title: "The Salt Road",
    directors: ["Elif Aydin"],
    runtimeMinutes: 104,
    countries: ["TR", "DE"],
    language: "Turkish",
    premiereStatus: "world",
    synopsis: "A lorry driver carries her father's ashes to the sea he never saw.",
    genres: ["Drama"],
    format: "dcp",
    audioFormat: "dolby_5_1",
    aspectRatio: "2.39:1",
    screeningCount: 3,
    hasQa: true,
    productionCompany: "Low Tide Pictures",
  },
  {
    title: "Night Bakers",
    directors: ["Paul Renard", "Ama Boateng"],
    runtimeMinutes: 82,
    countries: ["FR"],
    language: "French",
    premiereStatus: "international",
    synopsis: "Four bakeries, one city, and the hours in which nobody else is awake.",
    genres: ["Documentary"],
    format: "dcp",
    audioFormat: "stereo",
    aspectRatio: "1.85:1",
    screeningCount: 2,
    hasQa: true,
  },
  {
    title: "Gravity for Beginners",
    directors: ["Sunniva Berg"],
    runtimeMinutes: 97,
    countries: ["NO"],
    language: "Norwegian",
    premiereStatus: "european",
    synopsis: "A physics teacher enters a ski-jumping contest for a bet.",
    genres: ["Comedy"],
    format: "dcp",
    audioFormat: "atmos",
    aspectRatio: "1.85:1",
    screeningCount: 2,
    hasQa: false,
  },
  {
    title: "Postcards from Orbit",
    directors: ["Kenji Mori"],
    runtimeMinutes: 18,
    countries: ["JP"],
    language: "Japanese",
    premiereStatus: "none",
    synopsis: "An astronaut writes home, and the letters arrive in the wrong order.",
    genres: ["Short", "Animation"],
    format: "digital",
    audioFormat: "stereo",
    aspectRatio: "1.78:1",
    screeningCount: 1,
    hasQa: false,
  },
];

/**
 * Gives an empty list unless the event is a film festival. The first three films are confirmed and
 * the fourth is tentative. Each film is copied shallowly, so `directors`, `countries` and `genres`
 * are still the arrays of `FILMS`.
 */
export const filmsFor = (verticals: string[]): object[] =>
  verticals.includes("film_festival")
    ? FILMS.map((film, place) => ({
        ...film,
        id: `film-${place + 1}`,
        hasEnglishSubtitles: true,
        status: place < 3 ? "confirmed" : "tentative",
        productionYear: 2026,
        createdAt,
      }))
    : [];

/**
 * Each row is title, kind, level, speaker, track, minutes, status and score, unpacked by position
 * in `proposalsFor`. `as const` gives each position its own type; without it each value could be
 * text, number or null. The proposal that is merely submitted has no score yet, hence the null.
 */
const PROPOSALS = [
  ["Queues that never lose a message", "talk", "advanced", "Dilan Kaya", "Backend", 45, "accepted", 8.7],
  ["Accessible forms in an afternoon", "workshop", "beginner", "Greta Holm", "Frontend", 90, "under_review", 7.9],
  ["What our outage taught us", "lightning_talk", "beginner", "Sam Achterberg", "Culture", 15, "submitted", null],
  ["Maps without a map service", "talk", "intermediate", "Lucía Prado", "Frontend", 30, "waitlisted", 7.1],
  ["Testing what you can't reproduce", "talk", "intermediate", "Noah Whitlock", "Quality", 30, "accepted", 8.4],
] as const;

/**
 * The email address is written out for the first row, so Dilan Kaya has to stay there; the others
 * get null. Tags come from the track and level: the first proposal has "backend" and "advanced".
 */
export const proposalsFor = (verticals: string[]): object[] =>
  verticals.includes("conference")
    ? PROPOSALS.map(([title, kind, level, speakerName, track, minutes, status, reviewScore], place) => ({
        id: `cfp-${place + 1}`,
        title,
        abstract: `${speakerName} shows what worked, what didn't, and what to try on Monday.`,
        kind,
        level,
        speakerName,
        speakerEmail: place ? null : "dilan@kaya.example",
        track,
        tags: [track.toLowerCase(), level],
        requestedDurationMinutes: minutes,
        status,
        reviewScore,
        submittedAt: "2026-04-20T09:00:00Z",
        createdAt,
      }))
    : [];

/**
 * Spread into filmmakers and speakers, who share a list with paid artists: the amounts are there
 * as zeros instead of missing. The date is fixed, unlike the artists', which comes from `day(30)`.
 */
const NO_FEE = { feeAmountCents: 0, depositAmountCents: 0, balanceAmountCents: 0, performanceDate: "2026-06-15" };

/**
 * The stay from 14 to 18 June is written around the 15 June of `NO_FEE`, so the dates have to move
 * together.
 */
const filmmaker = (id: number, displayName: string, filmmakerProfile: object) => ({
  ...NO_FEE,
  id,
  displayName,
  participantKind: "filmmaker",
  performanceType: "Filmmaker",
  billingTarget: "Festival",
  travelPartySize: 2,
  checkInDate: "2026-06-14",
  checkOutDate: "2026-06-18",
  flightRequirements: "Aisle seat, one checked bag each",
  groundTransportRequirements: "Pickup from the airport",
  filmmakerProfile,
});

/**
 * Defaults stand before `...speakerProfile`, so one speaker can ask for other equipment or another
 * currency. What a speaker earns is in the profile and not in the fee, which stays 0: 500_000 in
 * `honorariumCents` is $5,000. Unlike an artist's, `setTime` is the start alone, and the length is
 * fixed at 60 minutes.
 */
const speaker = (id: number, displayName: string, setTime: string, speakerProfile: object, type = "Speaker") => ({
  ...NO_FEE,
  id,
  displayName,
  participantKind: "speaker",
  performanceType: type,
  billingTarget: "Conference",
  feeCurrency: "USD",
  setDurationMinutes: 60,
  setTime,
  travelPartySize: 1,
  speakerProfile: { avRequirements: "Clicker, HDMI, lapel microphone", honorariumCurrency: "USD", ...speakerProfile },
});

/** Who appears beside artists. */
export const participantsFor = (verticals: string[]): object[] => [
  ...(verticals.includes("film_festival")
    ? [
        filmmaker(9001, "Elif Aydin", {
          bio: "Elif tells stories of people on the move.",
          filmCredits: ["Director", "Writer"],
          filmsAtFestival: ["film-1", "film-4"],
          highestPremiereStatus: "world",
          industryBadge: "industry",
        }),
        filmmaker(9002, "Paul Renard", {
          bio: "Paul has filmed working lives for twenty years.",
          filmCredits: ["Producer"],
          filmsAtFestival: [],
          juryRole: "documentary_jury",
          industryBadge: "industry",
        }),
      ]
    : []),
  ...(verticals.includes("conference")
    ? [
        speaker(
          9101,
          "Dr Amara Nwosu",
          "09:00",
          {
            bio: "Amara leads research on dependable systems.",
            socialHandles: [{ platform: "mastodon", handle: "@amara" }],
            sessionIds: ["pi-session-keynote"],
            slidesStatus: "submitted",
            honorariumCents: 500_000,
          },
          "Keynote Speaker",
        ),
        speaker(9102, "Felix Baum", "11:00", {
          bio: "Felix keeps old software running.",
          socialHandles: [{ platform: "mastodon", handle: "@felix" }],
          sessionIds: ["pi-session-track-a"],
          slidesStatus: "submitted_late",
          honorariumCents: 100_000,
        }),
      ]
    : []),
];
