import type { SectionKey } from "./sections";

/** They stand above the groups. */
export const EVERYDAY_SECTIONS: SectionKey[] = ["dashboard", "tasks", "inbox", "documents"];

/** The other sections, in the order in which an event runs. Each group is also something that a team can ask help with. */
export const SECTION_GROUPS = {
  planning: [
    "timeline",
    "autopilot",
    "meetings",
    "production",
    "budget",
    "approvals",
    "sponsors",
    "hire_list",
    "compliance",
    "risks",
  ],
  programme: [
    "artists",
    "contracts",
    "advancing",
    "stages",
    "schedule",
    "lineup",
    "cfp",
    "exhibitors",
    "networking",
    "nda_signatures",
  ],
  people: ["crew", "rota", "volunteers", "organisations", "press", "passes", "meals", "messages", "accessibility"],
  travel: ["accommodation", "travel"],
  site: ["vendors", "site_map", "kit", "arrivals"],
  show: ["run_of_show", "day_sheets", "show_day", "desks", "incidents"],
  after: ["lost_property", "feedback"],
} satisfies Record<string, SectionKey[]>;

export type SectionGroup = keyof typeof SECTION_GROUPS;

/** What people are at an event. It only arranges their page: the group of their work is open from the start. */
export const PROFILE_ROLES = ["planning", "programme", "people", "travel", "site", "show"] satisfies SectionGroup[];
