/*
 * Lets the sender choose who gets a message: a checkbox for each group that has anyone in it, and
 * under a ticked group the choices that narrow it down. The whole selection belongs to the parent.
 * No component here keeps a copy; each builds a new selection from the current value and passes it
 * up through onChange. A group is ticked when its key holds a truthy value, and the narrowing
 * parts rely on that.
 */
import { FormControl } from "@/kit/form/FormControl";
import { CheckboxGroup } from "@/kit/inputs/CheckboxGroup";
import { Select } from "@/kit/select/Select";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { useCollection } from "@/workspace/useCollection";
import { shifts } from "../shifts";
import { useShowDays, workDayOf } from "../show-day/show-days";
import { AUDIENCE_GROUPS, audienceGroupSize, defaultAudienceGroup } from "./audience";
import type { AudienceGroup, AudienceOptions, AudienceSelection } from "./audience";
import { useMessagingLabels } from "./useMessagingLabels";

interface PickerProps {
  options: AudienceOptions;
  value: AudienceSelection;
  onChange: (value: AudienceSelection) => void;
}

/** The groups that can get a message, each with what narrows it down. */
export function AudiencePicker({ options, value, onChange }: PickerProps) {
  const { t } = useMessagingLabels();
  const { today } = useShowDays();
  // Groups of size 0 are not offered, and when none is left a single line of text replaces the
  // picker.
  const offered = AUDIENCE_GROUPS.filter((group) => audienceGroupSize(group, options) > 0);
  if (!offered.length) return <p className="tw:text-ink-soft">{t("picker.nobody")}</p>;

  // Unticking sets the group's key to undefined, which also drops its narrowing. Ticking starts
  // afresh from defaultAudienceGroup, so earlier choices do not come back. An empty array is
  // truthy and still counts as ticked; only the missing value means off.
  const toggle = (group: AudienceGroup) =>
    onChange({ ...value, ...(value[group] ? { [group]: undefined } : defaultAudienceGroup(group, options, today)) });

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {offered.map((group) => (
        <div key={group} className="tw:flex tw:flex-col tw:gap-2.5">
          <TwCheckbox
            className="tw:self-start"
            label={
              // The rota's size is its days, which would read as people beside the other groups.
              group === "rota"
                ? t("picker.groups.rota")
                : t("picker.withCount", {
                    label: t(`picker.groups.${group}`),
                    count: audienceGroupSize(group, options),
                  })
            }
            checked={!!value[group]}
            onChange={() => toggle(group)}
          />
          {value[group] && group !== "crew" && (
            <div className="tw:flex tw:flex-col tw:gap-2.5 tw:pl-7">
              <Narrowing group={group} options={options} value={value} onChange={onChange} />
            </div>
          )}
        </div>
      ))}
    </div>
  );
}

/**
 * Must be rendered only for a ticked group, because the branches read value[group] with a non-null
 * assertion. The crew has nothing to narrow and is excluded by the type, which lets the default
 * branch treat the remaining groups alike.
 */
function Narrowing({ group, options, value, onChange }: PickerProps & { group: Exclude<AudienceGroup, "crew"> }) {
  const { t, teamWord } = useMessagingLabels();
  // Replaces one group's entry and keeps the others. Passing only the changes to onChange would
  // lose the rest of the selection.
  const set = (changes: Partial<AudienceSelection>) => onChange({ ...value, ...changes });
  const withCount = (label: string, count: number) => t("picker.withCount", { label, count });
  switch (group) {
    case "departments":
      return (
        <Choices
          label={t("picker.groups.departments")}
          hint={t("picker.chooseDepartments")}
          options={options.departments.map(({ id, name, people }) => ({
            value: id,
            label: withCount(teamWord(name), people),
          }))}
          value={value.departments!}
          onChange={(departments) => set({ departments })}
        />
      );
    case "rota":
      return <RotaChoice options={options} value={value} onChange={onChange} />;
    // A role may be an empty string. It gets the label for no role, while the empty string stays
    // the value that is selected.
    case "collaborators":
      return (
        <Choices
          label={t("picker.groups.collaborators")}
          hint={t("picker.anyRole")}
          options={options.collaboratorRoles.map(({ role, people }) => ({
            value: role,
            label: withCount(role || t("picker.noRole"), people),
          }))}
          value={value.collaborators!}
          onChange={(collaborators) => set({ collaborators })}
        />
      );
    case "forms":
      return <FormsPicker options={options} value={value} onChange={onChange} />;
    // The remaining groups share one shape, a list of statuses with head counts. A status without
    // a translation is shown as it stands.
    default:
      return (
        <Choices
          label={t(`picker.groups.${group}`)}
          hint={t("picker.anyStatus")}
          options={options[group].map(({ status, people }) => ({
            value: status,
            label: withCount(t(`statuses.${status}`, status), people),
          }))}
          value={value[group]!}
          onChange={(statuses) => set({ [group]: statuses })}
        />
      );
  }
}

/**
 * Narrows the rota by day and then by team. The teams on offer come from the planned shifts of the
 * chosen day, so a new day clears the ticked teams; otherwise a team with no shift that day could
 * stay selected without being shown.
 */
function RotaChoice({ options, value, onChange }: PickerProps) {
  const { t, format, teamWord } = useMessagingLabels();
  const rota = value.rota!;
  const { days: showDays } = useShowDays();
  // Without a day all shifts count. With one, workDayOf decides which day a shift belongs to from
  // the show days, so the result need not equal the calendar date in startsAt.
  const planned = useCollection(shifts).rows.filter(
    ({ startsAt }) => !rota.day || workDayOf(showDays, startsAt) === rota.day,
  );
  // Shifts without a department drop out and repeats collapse: "Bar", null, "Bar", "Door" gives
  // "Bar" and "Door", in order of first appearance.
  const teams = [...new Set(planned.flatMap(({ department }) => department ?? []))];
  // Merges on two levels, so that changing the teams keeps the day and leaves the other groups
  // alone.
  const set = (changes: Partial<typeof rota>) => onChange({ ...value, rota: { ...rota, ...changes } });
  // The menu uses an empty string where the selection holds null. The select's onChange turns it
  // back with || null.
  const everyDay = { value: "", label: t("picker.everyDay") };
  const days = options.shiftDays.map((day) => ({
    value: day,
    label: format.venueDay(day, { weekday: "long", day: "numeric", month: "long" }),
  }));
  return (
    <>
      <Select
        className="tw:w-full tw:sm:w-64"
        ariaLabel={t("picker.day")}
        options={[everyDay, ...days]}
        value={days.find((day) => day.value === rota.day) ?? everyDay}
        onChange={(day) => set({ day: day?.value || null, teams: [] })}
      />
      {teams.length > 0 && (
        <Choices
          label={t("picker.groups.rota")}
          hint={t("picker.everyTeam")}
          options={teams.map((team) => ({ value: team, label: teamWord(team) }))}
          value={rota.teams}
          onChange={(chosen) => set({ teams: chosen })}
        />
      )}
    </>
  );
}

/**
 * Each serves both as the value kept in the selection and as the end of its translation key, and
 * they are offered in this order.
 */
const DECISIONS = ["new", "accepted", "declined"];

/**
 * A chain of choices in which each depends on the one before: form, question, answers. Picking
 * another form clears the question and the answers, and picking another question clears the
 * answers, since those values belong to what was chosen earlier. The decisions are independent of
 * the chain and survive both changes.
 */
function FormsPicker({ options, value, onChange }: PickerProps) {
  const { t } = useMessagingLabels();
  const chosen = value.forms!;
  const set = (changes: Partial<typeof chosen>) => onChange({ ...value, forms: { ...chosen, ...changes } });
  const forms = options.forms.map(({ id, title, people }) => ({
    value: id,
    label: t("picker.withCount", { label: title, count: people }),
  }));
  // With no form chosen, or an id that is no longer among the options, the list is empty and the
  // question menu stays hidden.
  const questions = options.forms.find(({ id }) => id === chosen.formId)?.questions ?? [];
  // Undefined until a question is picked; the answers are shown only once it is found.
  const question = questions.find(({ name }) => name === chosen.question);
  const anyAnswer = { value: "", label: t("picker.forms.anyAnswer") };
  const asked = questions.map(({ name, label }) => ({ value: name, label }));
  return (
    <>
      <Select
        ariaLabel={t("picker.forms.form")}
        options={forms}
        value={forms.find((form) => form.value === chosen.formId) ?? null}
        onChange={(form) => set({ formId: form?.value ?? null, question: null, answers: [] })}
      />
      <Choices
        label={t("picker.forms.form")}
        hint={t("picker.forms.anyDecision")}
        hintOnceTicked={t("picker.forms.ownDecision")}
        options={DECISIONS.map((decision) => ({ value: decision, label: t(`picker.forms.status.${decision}`) }))}
        value={chosen.statuses}
        onChange={(statuses) => set({ statuses })}
      />
      {questions.length > 0 && (
        <FormControl label={t("picker.forms.question")}>
          <Select
            ariaLabel={t("picker.forms.question")}
            options={[anyAnswer, ...asked]}
            value={asked.find((each) => each.value === chosen.question) ?? anyAnswer}
            onChange={(next) => set({ question: next?.value || null, answers: [] })}
          />
        </FormControl>
      )}
      {question && (
        <Choices
          label={question.label}
          hint={t("picker.forms.chooseAnswers")}
          options={question.options}
          value={chosen.answers}
          onChange={(answers) => set({ answers })}
        />
      )}
    </>
  );
}

interface ChoicesProps {
  label: string;
  /** Said while nothing is ticked. */
  hint: string;
  /**
   * Left out, the hint simply disappears after the first tick.
   */
  hintOnceTicked?: string;
  options: readonly { value: string; label: string }[];
  value: readonly string[];
  onChange: (value: string[]) => void;
}

function Choices({ label, hint, hintOnceTicked, options, value, onChange }: ChoicesProps) {
  // With nothing ticked the hint is shown. With ["new"] ticked it gives way to hintOnceTicked,
  // which only the decisions pass, so elsewhere no paragraph is drawn.
  const shown = value.length ? hintOnceTicked : hint;
  return (
    <div className="tw:min-w-0">
      {shown && <p className="tw:mb-2 tw:text-sm tw:text-ink-soft">{shown}</p>}
      <CheckboxGroup isInline label={label} options={options} value={value} onChange={onChange} />
    </div>
  );
}
