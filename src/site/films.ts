/*
 * Describes films, jury members and film submissions of an event, and ties each record shape to
 * the path, kind and label that the shared `collection` helper gets. A schema passed as `of` says
 * which fields an answer has, and `nameOf` picks the one that names the record. Fields read with
 * `textOr` bring a fallback of their own, while `optional` ones leave it to the reader to deal
 * with a missing value.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

/**
 * A film without a runtime, language or synopsis still fits, but one without `version` or
 * `screeningCount` does not, as those are plain numbers with neither `optional` nor a fallback.
 */
const EventFilm = record({
  id,
  title: text,
  directors: list(text),
  runtimeMinutes: optional(number),
  /** Their codes. */
  countries: list(text),
  language: optional(text),
  hasEnglishSubtitles: flag,
  premiereStatus: textOr("none"),
  synopsis: optional(text),
  genres: list(text),
  format: textOr("dcp"),
  audioFormat: optional(text),
  aspectRatio: optional(text),
  screeningCount: number,
  hasQa: flag,
  status: textOr("tentative"),
  productionYear: optional(number),
  productionCompany: optional(text),
  version: number,
});
type EventFilm = Infer<typeof EventFilm>;

export const eventFilms = collection({
  path: "films",
  kind: "film",
  of: EventFilm,
  label: "eventManagement:records.film",
  nameOf: ({ title }) => title,
});

const JuryMember = record({
  id,
  name: text,
  juryRole: optional(text),
  organisation: optional(text),
  email: optional(text),
  bio: optional(text),
  status: textOr("invited"),
  version: number,
});
type JuryMember = Infer<typeof JuryMember>;

export const juryMembers = collection({
  path: "jury-members",
  kind: "jury_member",
  of: JuryMember,
  label: "eventManagement:records.juryMember",
  nameOf: ({ name }) => name,
});

const FilmSubmission = record({
  id,
  title: text,
  filmmakerName: optional(text),
  filmmakerEmail: optional(text),
  category: optional(text),
  runtimeMinutes: optional(number),
  /** Where the film can be watched. */
  screenerUrl: optional(text),
  status: textOr("submitted"),
  notes: optional(text),
  version: number,
});
type FilmSubmission = Infer<typeof FilmSubmission>;

export const filmSubmissions = collection({
  path: "film-submissions",
  kind: "film_submission",
  of: FilmSubmission,
  label: "eventManagement:records.filmSubmission",
  nameOf: ({ title }) => title,
});
