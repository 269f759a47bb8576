/*
 * Serves the workspace's start page: the event's setup, which its whole team shares, and each
 * person's own profile. Both are made with defaults when first asked for, so even a read can add a
 * row. `showOverview` joins the setup with the section tiles, the open proposals, the phase of the
 * event and the person's own work, and the routes that read or change the setup answer with it. A
 * change to the setup raises its version and is told to the others in the workspace, while a
 * change to a profile isn't.
 */
import { EVERYDAY_SECTIONS, SECTION_GROUPS } from "../../src/workspace/section-groups.ts";
import { TAB_SLUGS, type SectionKey } from "../../src/workspace/sections.ts";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { departmentMembers, departments } from "../people/departments.ts";
import { personOf } from "../people/person.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { table } from "../table.ts";
import { isDayUnknown, ticketTypes } from "../tickets/inventory.ts";
import { endOf, startOf } from "../events/event-rules.ts";
import type { EventRow, UserRow, World } from "../world.ts";
import { assignments } from "./assignments.ts";
import { tellWorkspace } from "./changes.ts";
import { seedSetups } from "./seed.ts";
import { stages } from "../artists/stages.ts";
import { openProposals } from "./proposals.ts";
import { tasks } from "./tasks.ts";
import { tilesOf } from "./tiles.ts";

/** How an event's team has set its workspace up; its id is the event's. */
export interface SetupRow {
  id: string;
  onboarding_status: "not_started" | "completed" | "skipped";
  goals: string[];
  /**
   * Sections added by hand, on top of the everyday ones and those that the goals bring.
   */
  shown_sections: string[];
  /**
   * Hiding wins over everything else: a section listed here isn't visible, even if a goal or
   * `shown_sections` asks for it.
   */
  hidden_sections: string[];
  /**
   * Starts at 1 and grows by one with each saved setup. A page sends back the number it last saw,
   * so that it doesn't overwrite somebody else's change.
   */
  version: number;
}

/**
 * One person's view of one event. The id joins both, as in `101/7`, so the same person has a
 * separate profile at each event.
 */
interface ProfileRow {
  id: string;
  role: string | null;
  pinned_sections: string[];
  welcome_dismissed: boolean;
}

const setups = table<SetupRow>(seedSetups);
const profiles = table<ProfileRow>();

const setupOf = (world: World, { id }: EventRow): SetupRow =>
  setups(world).find(id) ??
  setups(world).add({
    id,
    onboarding_status: "not_started",
    goals: [],
    shown_sections: [],
    hidden_sections: [],
    version: 1,
  });

/**
 * Like `setupOf`, this stores the defaults on first use. They are built anew on each call, so two
 * people never share one `pinned_sections` array.
 */
function profileOf(world: World, event: EventRow, user: UserRow): ProfileRow {
  const id = `${event.id}/${user.id}`;
  const fresh = { id, role: null, pinned_sections: [], welcome_dismissed: false };
  return profiles(world).find(id) ?? profiles(world).add(fresh);
}

/**
 * The order of the keys in `TAB_SLUGS` becomes the order of the navigation, and `visible`,
 * `with_data` and `uncounted` follow it.
 */
const SECTIONS = Object.keys(TAB_SLUGS) as SectionKey[];
/**
 * Typed with plain string keys because goals arrive as text from a request. A goal that isn't a
 * group finds nothing, and the lookup in `showOverview` then adds no sections.
 */
const GOALS: Record<string, SectionKey[]> = SECTION_GROUPS;

const VERTICALS: Record<string, string> = {
  concert: "music",
  clubShow: "music",
  stadiumShow: "music",
  festival: "music",
  conference: "conference",
  technologyEvent: "conference",
  convention: "convention",
  filmFestival: "film_festival",
  filmScreening: "film_festival",
  beerFestival: "food_drink",
  wineFestival: "food_drink",
  foodFestival: "food_drink",
  culinaryEvent: "food_drink",
  sportsEvent: "sports",
  esportsTournament: "sports",
};

/**
 * Keeps the types that are set to true and names each vertical once. With concert, festival and
 * beerFestival on, the result is `["music", "food_drink"]`. A type without an entry counts as
 * `business_general`, and an event without types gives an empty list.
 */
export const verticalsOf = ({ eventType }: EventRow): string[] => {
  const types = Object.keys(eventType ?? {}).filter((type) => eventType?.[type]);
  return [...new Set(types.map((type) => VERTICALS[type] ?? "business_general"))];
};

/** "planning", "show_days" or "post_event" */
function phaseOf(world: World, event: EventRow): string {
  // The unknown day is tested first, so whatever start such an event has isn't compared. Both ends
  // belong to the show: the exact start and the exact end give "show_days".
  if (isDayUnknown(event) || +world.now() < startOf(event)) return "planning";
  return +world.now() <= endOf(event) ? "show_days" : "post_event";
}

function showProfile(world: World, event: EventRow, user: UserRow) {
  const { id: _, ...profile } = profileOf(world, event, user);
  const userId = Number(user.id);
  // Unfinished tasks of this event that have the person among their assignees. Assignees carry a
  // numeric customer id, hence the converted `userId`.
  const theirs = tasks(world).all(
    ({ eventId, completed_at, assignees }) =>
      eventId === event.id && !completed_at && assignees.some((person) => person.customer_id === userId),
  );
  const stageIds = assignments(world)
    .all((row) => row.eventId === event.id && row.entity_kind === "stage" && row.assigned_to_customer_id === userId)
    .map((row) => String(row.entity_id));
  // The list stops at three tasks while the count covers them all: with five open tasks the page
  // gets three and a `task_count` of 5. Departments are matched by email address, stages by
  // assignment. One that can't be found any more is left out, because `flatMap` flattens the empty
  // list away.
  const yours = {
    tasks: theirs.slice(0, 3).map(({ id, title, due_date }) => ({ id: Number(id), title, due_date })),
    task_count: theirs.length,
    departments: departmentMembers(world)
      .all((row) => row.eventId === event.id && personOf(world, row)?.email === user.email)
      .flatMap(({ department_id }) => departments(world).find(department_id)?.name ?? []),
    stages: stageIds.flatMap((id) => stages(world).find(id)?.name ?? []),
  };
  return {
    ...profile,
    suggested_role: null,
    runs_event: may(world, user, "event.edit", event.id),
    landing_section: "dashboard",
    yours: profile.welcome_dismissed ? null : yours,
  };
}

/** The tiles, each with what the assistant suggests for its section. */
function sectionsOf(world: World, { id }: EventRow) {
  const open = openProposals(world, id);
  // `suggestion_id` is the first open proposal of the section, in the order `openProposals` gives,
  // and null if there is none. The count includes that first one.
  const tiles = Object.entries(tilesOf(world, id)).map(([key, tile]) => {
    const ofSection = open.filter(({ section }) => section === key);
    const [first] = ofSection;
    return [key, { ...tile, suggestion_id: first ? Number(first.id) : null, suggestion_count: ofSection.length }];
  });
  return Object.fromEntries(tiles) as ReturnType<typeof tilesOf>;
}

function showOverview(world: World, event: EventRow, user: UserRow) {
  const { id: _, ...setup } = setupOf(world, event);
  const tiles = sectionsOf(world, event);
  // A count or total of zero is no data, and neither is a section without a tile. The latter is
  // also listed in `uncounted`, so the page can tell "none" from "not counted".
  const withData = SECTIONS.filter((key) => tiles[key]?.count || tiles[key]?.total);
  const phase = phaseOf(world, event);
  const goalSections = setup.goals.flatMap((goal) => GOALS[goal] ?? []);
  // Without goals nothing is filtered: `chosen` is ignored and every section shows except the
  // hidden ones. The first goal narrows the navigation to `chosen`.
  const filtering = setup.goals.length > 0;
  const chosen = new Set<string>([...EVERYDAY_SECTIONS, ...goalSections, ...setup.shown_sections]);
  // Turns the phase into the key of the group that matters now, so during the show the group
  // "show" is marked as current.
  const current = { planning: "planning", show_days: "show", post_event: "after" }[phase];
  return {
    event: {
      id: Number(event.id),
      name: event.displayName,
      starts_at: event.startDate,
      ends_at: event.endDate,
      venue_name: event.venue?.displayName ?? null,
      verticals: verticalsOf(event),
      ticket_types: ticketTypes(world).all(({ eventId }) => eventId === event.id).length,
    },
    setup,
    navigation: {
      phase,
      order: SECTIONS,
      groups: Object.entries(GOALS).map(([key, sections]) => ({ key, sections, current: key === current })),
      core: EVERYDAY_SECTIONS,
      goal_sections: goalSections,
      filtering,
      visible: SECTIONS.filter((key) => (!filtering || chosen.has(key)) && !setup.hidden_sections.includes(key)),
      with_data: withData,
      uncounted: SECTIONS.filter((key) => !tiles[key]),
      goal_map: GOALS,
      sections: tiles,
    },
    has_opsweave_data: withData.length > 0,
    me: showProfile(world, event, user),
  };
}

const without = (list: string[], others: string[]) => list.filter((key) => !others.includes(key));

export function addOverviewRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/workspace";

  app.get(path, (c) => {
    const event = eventFor(c, "event.workspace");
    return c.json({ data: showOverview(world, event, userFor(c, "signedIn")) });
  });

  app.put(`${path}/setup`, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<
      Partial<SetupRow> & { show_sections?: string[]; hide_sections?: string[]; expected_version?: number }
    >(c);
    const setup = setupOf(world, event);
    // Compared before anything is changed, so a refused request leaves the setup as it was. The
    // refusal carries the present overview, from which the page can catch up. A request without
    // `expected_version` skips the test.
    if (sent.expected_version !== undefined && sent.expected_version !== setup.version)
      throw new Refusal(409, "Somebody else has changed this", { data: showOverview(world, event, user) });
    const { show_sections: shown = [], hide_sections: hidden = [] } = sent;
    // Goals are replaced as a whole, but sections are added to what is stored. Showing a section
    // takes it off the hidden list and the other way round: with "tasks" shown, hiding it leaves
    // `shown_sections` empty and puts "tasks" in `hidden_sections`. A section sent in both lists
    // ends up in both, and hiding wins.
    Object.assign(setup, {
      onboarding_status: sent.onboarding_status ?? setup.onboarding_status,
      goals: sent.goals ?? setup.goals,
      shown_sections: [...new Set([...without(setup.shown_sections, hidden), ...shown])],
      hidden_sections: [...new Set([...without(setup.hidden_sections, shown), ...hidden])],
      version: setup.version + 1,
    });
    // Built after the assignment above, so `setup.version` is already the new number.
    const change = { entity_kind: "workspace_setup", operation: "update", version: setup.version, payload: null };
    const told = { ...change, actor_customer_id: Number(user.id) };
    tellWorkspace(world, event.id, "em_entity.updated", () => told, event.id);
    return c.json({ data: showOverview(world, event, user) });
  });

  app.put(`${path}/me`, async (c) => {
    const event = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const profile = profileOf(world, event, user);
    const { role, pinned_sections, welcome_dismissed } = await readAttributes<Partial<ProfileRow>>(c);
    // `??` falls back only on null or undefined, so an empty list of pins and a
    // `welcome_dismissed` of false are stored as sent.
    profile.role = role ?? profile.role;
    profile.pinned_sections = pinned_sections ?? profile.pinned_sections;
    profile.welcome_dismissed = welcome_dismissed ?? profile.welcome_dismissed;
    return c.json({ data: showProfile(world, event, user) });
  });
}
