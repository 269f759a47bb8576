/*
 * Describes what the volunteer endpoints answer and builds the queries and writes for them, all
 * addressed by a form key or a personal token in the path. Reads return query options for the
 * caller to run. Writes on a volunteer's own page go through `send`, which parses the answer with
 * the same record that `view` uses, so that it can replace the page on screen. Applying is
 * separate: it posts to the form's path, and its answer isn't parsed here.
 */
import { linkClient } from "@/kernel/api/api-client";
import { textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, readSaved, record, text, type Infer } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { Organiser } from "@/portals/OrganiserMark";
import { linkPath, tokenLinkQuery } from "@/portals/token-link";

/**
 * The first entry doubles as the fallback for a question's `kind`, so the order matters.
 */
export const QUESTION_KINDS = ["text", "choice", "multi_choice"] as const;

/** A question of the organiser's own in the form to apply. */
export const ApplicationQuestion = record({
  key: text,
  label: text,
  /** One of `QUESTION_KINDS`. */
  kind: textOr(QUESTION_KINDS[0]),
  options: list(text),
  private: flag,
  required: flag,
});
export type ApplicationQuestion = Infer<typeof ApplicationQuestion>;

/**
 * Both the form's starting values and, through `typeof`, its type. A field added here is also
 * posted by `submit`, under the same name, which is why the names are in snake case. The casts
 * give the empty lists and the empty object their types. The object is shared by everybody who
 * reads `emptyApplication`, so copy it rather than change it.
 */
const EMPTY_APPLICATION = {
  full_name: "",
  email: "",
  phone: "",
  experience: "",
  emergency_contact_name: "",
  emergency_contact_phone: "",
  dietary: "",
  tshirt_size: "",
  how_heard: "",
  guardian_name: "",
  guardian_phone: "",
  /** Stays empty: people don't see the field, only programs fill it in. */
  website: "",
  age_confirmed: false,
  consent: false,
  under_18: false,
  guardian_consent: false,
  availability_days: [] as string[],
  preferred_roles: [] as string[],
  /** By the questions' keys. */
  answers: {} as Record<string, string | string[]>,
  /** The form's: whoever corrects something after a lost answer still applies once. */
  requestKey: "",
};
export type VolunteerApplication = typeof EMPTY_APPLICATION;

/**
 * Field names here are in camel case, so `earlier.fullName` has to be mapped to `full_name` by
 * hand when an application is filled in from it.
 */
const ApplicationForm = record({
  organiser: optional(Organiser),
  event: record({ name: text, country: optional(text) }),
  closesAt: optional(text),
  days: list(text),
  roles: list(text),
  questions: list(ApplicationQuestion),
  /** What somebody who was invited back said last time. */
  earlier: optional(
    record({
      fullName: text,
      email: text,
      phone: text,
      experience: text,
      dietary: text,
      tshirtSize: text,
      preferredRoles: list(text),
    }),
  ),
});
export type ApplicationForm = Infer<typeof ApplicationForm>;

/**
 * A plain object rather than a record, so that it can be spread into the volunteer's shifts and
 * the open ones, and also serve the day sheet as it is. A field added here is expected in all
 * three answers.
 */
const ShiftFields = {
  startsAt: text,
  endsAt: text,
  department: text,
  role: text,
  zone: text,
  notes: optional(text),
  skill: optional(text),
};

const VolunteerPage = record({
  organiser: optional(Organiser),
  event: record({ name: text }),
  fullName: text,
  isAccepted: trueUnlessDenied,
  linkEndsAt: text,
  induction: optional(record({ briefing: text, hasDocument: optional(flag), doneAt: optional(text) })),
  shifts: list(
    record({
      assignmentId: id,
      /** "invited", "confirmed", "checked_in", "checked_out" or "no_show". */
      status: textOr("confirmed"),
      /** What they have asked to change about it. */
      request: optional(record({ id, kind: text })),
      ...ShiftFields,
    }),
  ),
  openShifts: list(
    record({
      id,
      placesLeft: number,
      /** Why they can't pick it; "" where they can. */
      reason: text,
      ...ShiftFields,
    }),
  ),
  isPickingLocked: flag,
  /** On which they have a day sheet. */
  days: list(text),
  documents: list(record({ id, kind: text, filename: text, status: text })),
});
export type VolunteerPage = Infer<typeof VolunteerPage>;

const VolunteerDaySheet = record({
  shifts: list(record(ShiftFields)),
  keyTimes: list(record({ startsAt: text, title: text, stage: text })),
  leads: list(record({ team: text, name: text, phone: text })),
});

const InductionDocument = record({ url: text });

/**
 * The type doesn't tie `swapShiftId` to "swap"; without one, `requestChange` sends null.
 */
export interface ShiftChangeWish {
  assignmentId: string;
  kind: "drop" | "swap";
  /** The shift that they would rather have. */
  swapShiftId?: string;
  note: string;
}

/**
 * The kinds in these two paths are the ones that `form` and `view` pass to `tokenLinkQuery`, so
 * change them together.
 */
const formPath = (formKey: string) => linkPath("volunteer-application", formKey);
const ownPath = (token: string) => linkPath("volunteer", token);

/**
 * `deed` is the rest of the path, such as "places/7/confirm". Callers must be ready for undefined
 * instead of a page.
 */
async function send(token: string, deed: string, body: object, attempt?: Attempt): Promise<VolunteerPage | undefined> {
  return readSaved(VolunteerPage, await linkClient.post(`${ownPath(token)}/${deed}`, body, attempt), undefined);
}

/** Applying to volunteer, and a volunteer's own page, each of whose writes answers with the whole page anew. */
export const volunteeringApi = {
  emptyApplication: EMPTY_APPLICATION,

  // An empty invitation is left out of the query here, whereas `submit` sends it as an empty
  // string.
  form: (formKey: string, invitation = "") =>
    tokenLinkQuery({
      kind: "volunteer-application",
      token: formKey,
      params: invitation ? { invitation } : undefined,
      of: ApplicationForm,
    }),
  // The key is taken out of the body and travels as a header. A retry has to pass the same
  // `requestKey` to count as the same application.
  submit: (formKey: string, { requestKey, ...application }: VolunteerApplication, invitation = "") =>
    linkClient.post(formPath(formKey), { ...application, invitation }, { headers: requestKeyHeader(requestKey) }),

  view: (token: string) => tokenLinkQuery({ kind: "volunteer", token, of: VolunteerPage, stoppedAs: "revoked" }),
  // Waits until there is both a token and a day, so it can be called before a day has been chosen.
  daySheet: (token: string, day: string) => ({
    ...recordQuery({ path: `${ownPath(token)}/day-sheet`, params: { day }, of: VolunteerDaySheet, isPublic: true }),
    enabled: !!token && !!day,
  }),
  // Takes the `id` of an open shift, while the calls on places take the `assignmentId` of one of
  // the volunteer's own. Both are strings, so the compiler won't notice a mix-up.
  pickShift: (token: string, shiftId: string, attempt?: Attempt) => send(token, `shifts/${shiftId}/pick`, {}, attempt),
  confirmPlace: (token: string, assignmentId: string, attempt?: Attempt) =>
    send(token, `places/${assignmentId}/confirm`, {}, attempt),
  // The wished shift's id is a string here and a number in the body: "12" goes out as 12, and a
  // missing or empty one as null.
  requestChange: (token: string, { assignmentId, kind, swapShiftId, note }: ShiftChangeWish, attempt?: Attempt) =>
    send(
      token,
      `places/${assignmentId}/requests`,
      { kind, swap_shift_id: swapShiftId ? Number(swapShiftId) : null, note },
      attempt,
    ),
  withdrawRequest: (token: string, requestId: string, attempt?: Attempt) =>
    send(token, `requests/${requestId}/withdraw`, {}, attempt),
  confirmInduction: (token: string, attempt?: Attempt) => send(token, "induction", {}, attempt),
  /** The address at which the briefing can be read. */
  inductionDocument: (token: string) =>
    recordQuery({ path: `${ownPath(token)}/induction-document`, of: InductionDocument, isPublic: true }),
  // A file can't travel in JSON, so this body is form data; `send` passes it on untouched and
  // reads the answer as for the other writes.
  addDocument(token: string, kind: string, file: File, attempt?: Attempt) {
    const form = new FormData();
    form.append("kind", kind);
    form.append("file", file);
    return send(token, "documents", form, attempt);
  },
};
