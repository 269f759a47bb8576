/*
 * Keeps three separate lists for a film programme: the films shown, the jury and the submissions.
 * For each, one object of default values shapes both the table, which starts from its seed, and
 * the collection that addFilmRoutes registers. Nothing here ties the lists together: a submission
 * set to "accepted" doesn't become a film by itself.
 */
import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedEventFilms, seedFilmSubmissions, seedJuryMembers } from "./seed.ts";

/**
 * The casts give the empty lists their element type, which an empty array alone doesn't tell.
 */
export const eventFilmFields = {
  title: "",
  directors: [] as string[],
  runtime_minutes: noNumber,
  /** Their codes. */
  countries: [] as string[],
  language: noText,
  has_english_subtitles: false,
  /** "world", "international", "european" or "none". */
  premiere_status: "none",
  synopsis: noText,
  genres: [] as string[],
  format: "dcp",
  audio_format: noText,
  aspect_ratio: noText,
  screening_count: 0,
  has_qa: false,
  status: "tentative",
  production_year: noNumber,
  production_company: noText,
};

const eventFilms = workspaceTable(eventFilmFields, seedEventFilms);

export const juryMemberFields = {
  name: "",
  jury_role: noText,
  organisation: noText,
  email: noText,
  bio: noText,
  status: "invited",
};

const juryMembers = workspaceTable(juryMemberFields, seedJuryMembers);

/**
 * Shares title and runtime_minutes with the films, but in a table of its own, so a change to one
 * doesn't reach the other.
 */
export const filmSubmissionFields = {
  title: "",
  filmmaker_name: noText,
  filmmaker_email: noText,
  category: noText,
  runtime_minutes: noNumber,
  screener_url: noText,
  /** "submitted", "in_review", "accepted" or "declined". */
  status: "submitted",
  notes: noText,
};

const filmSubmissions = workspaceTable(filmSubmissionFields, seedFilmSubmissions);

export function addFilmRoutes(api: Api): void {
  addCollection(api, {
    path: "films",
    kind: "film",
    section: "films",
    table: eventFilms,
    fields: eventFilmFields,
    // Trimmed, so a title of spaces alone counts as missing.
    check: ({ title }) => ({ title: !title.trim() && "Required" }),
  });
  addCollection(api, {
    path: "jury-members",
    kind: "jury_member",
    section: "jury",
    table: juryMembers,
    fields: juryMemberFields,
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
  });
  addCollection(api, {
    path: "film-submissions",
    kind: "film_submission",
    section: "submissions",
    table: filmSubmissions,
    fields: filmSubmissionFields,
    check: ({ title }) => ({ title: !title.trim() && "Required" }),
  });
}
