// Whom a message to the people at work goes to: what its sender chooses, and the request that this becomes.
import { dayToOpen } from "@/artists/event-clock";
import { id, list, number, record, text, type Infer } from "@/kernel/api/record";
import { comma, noted } from "@/kit/values/sentences";
import type { useMessagingLabels } from "./useMessagingLabels";

const Status = record({ status: text, people: number });
const Question = record({ name: text, label: text, options: list(record({ value: text, label: text })) });

export const AudienceOptions = record({
  departments: list(record({ id, name: text, people: number })),
  shiftDays: list(text),
  crew: number,
  volunteers: list(Status),
  traders: list(Status),
  press: list(Status),
  sponsors: list(Status),
  collaboratorRoles: list(record({ role: text, people: number })),
  forms: list(record({ id, title: text, people: number, questions: list(Question) })),
});
export type AudienceOptions = Infer<typeof AudienceOptions>;

/** A group is chosen when its entry is present. In each, an empty list stands for everybody in the group. */
export interface AudienceSelection {
  /** Chosen once it names one. */
  departments?: string[];
  rota?: { day: string | null; teams: string[] };
  crew?: true;
  volunteers?: string[];
  collaborators?: string[];
  traders?: string[];
  press?: string[];
  sponsors?: string[];
  forms?: { formId: string | null; statuses: string[]; question: string | null; answers: string[] };
  /** The keys of people who are left out by hand. */
  exclude: string[];
}

export const AUDIENCE_GROUPS = [
  "departments",
  "rota",
  "crew",
  "volunteers",
  "collaborators",
  "traders",
  "press",
  "sponsors",
  "forms",
] as const;
export type AudienceGroup = (typeof AUDIENCE_GROUPS)[number];

/** Those who come, or have come. */
const COMING = ["confirmed", "completed"];

/** What a group starts with when it is switched on: the rota with the shifts of today, or else the next ones. */
export function defaultAudienceGroup(
  group: AudienceGroup,
  options: AudienceOptions,
  today = "",
): Partial<AudienceSelection> {
  switch (group) {
    case "rota":
      return { rota: { day: dayToOpen(options.shiftDays, today) ?? null, teams: [] } };
    case "crew":
      return { crew: true };
    case "volunteers": {
      const known = options.volunteers.map(({ status }) => status);
      return { volunteers: known.includes("confirmed") ? COMING.filter((status) => known.includes(status)) : [] };
    }
    case "forms":
      return { forms: { formId: options.forms[0]?.id ?? null, statuses: [], question: null, answers: [] } };
    default:
      return { [group]: [] };
  }
}

export function audienceToRequest(selection: AudienceSelection): object {
  const { departments, rota, crew, volunteers, collaborators, forms, exclude } = selection;
  const withStatuses = (["traders", "press", "sponsors"] as const).map(
    (source) => selection[source] && { source, statuses: selection[source] },
  );
  const groups = [
    !!departments?.length && { source: "departments", ids: departments.map(Number) },
    rota && {
      source: "shifts",
      ...(rota.day && { day: rota.day }),
      ...(rota.teams.length > 0 && { departments: rota.teams }),
    },
    crew && { source: "crew" },
    volunteers && { source: "volunteers", statuses: volunteers },
    collaborators && { source: "collaborators", roles: collaborators },
    ...withStatuses,
    !!forms?.formId && {
      source: "forms",
      form_id: Number(forms.formId),
      ...(forms.statuses.length > 0 && { statuses: forms.statuses }),
      ...(forms.question && forms.answers.length > 0 && { question: forms.question, answers: forms.answers }),
    },
  ];
  return { groups: groups.filter((group) => !!group), ...(exclude.length > 0 && { exclude }) };
}

export const isAnybodyChosen = (selection: AudienceSelection): boolean =>
  (audienceToRequest(selection) as { groups: object[] }).groups.length > 0;

const sum = (rows: readonly { people: number }[]) => rows.reduce((total, { people }) => total + people, 0);

/** The figure beside a group's name; for the rota, its days. */
export function audienceGroupSize(group: AudienceGroup, options: AudienceOptions): number {
  if (group === "rota") return options.shiftDays.length;
  if (group === "crew") return options.crew;
  return sum(group === "collaborators" ? options.collaboratorRoles : options[group]);
}

/** The selection in one line; `t` is that of the messages. */
export function describeAudience(
  selection: AudienceSelection,
  { departments, forms }: AudienceOptions,
  { t, format, teamWord }: Pick<ReturnType<typeof useMessagingLabels>, "t" | "format" | "teamWord">,
): string {
  const name = (group: AudienceGroup) => t(`picker.groups.${group}`);
  const parts = AUDIENCE_GROUPS.map((group) => {
    if (!selection[group]) return "";
    if (group === "departments")
      return departments
        .filter((department) => selection.departments!.includes(department.id))
        .map((department) => teamWord(department.name))
        .join(comma());
    if (group === "rota") {
      const { day, teams } = selection.rota!;
      const people = teams.map(teamWord).join(comma()) || name(group);
      return day ? noted(people, format.shortDay(day)) : people;
    }
    if (group === "forms") return forms.find((form) => form.id === selection.forms!.formId)?.title || name(group);
    return name(group);
  });
  return parts.filter(Boolean).join(" · ");
}
