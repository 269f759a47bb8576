/*
 * Offers the event's goals as checkboxes, each with the names of the sections it would bring this
 * user. The goal map is narrowed to sections that the user can open and that the profile shows,
 * and a goal left with none gets no box. The choice itself belongs to the caller, which gets a
 * whole new list on each change.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { useOpenableSections } from "../frame/useOpenableSections";
import type { OpsweaveOverview } from "../frame/overview";
import { useWorkspace } from "../useWorkspace";

interface GoalChoiceProps {
  /** The sections that each goal brings in. */
  goalMap: OpsweaveOverview["navigation"]["goalMap"];
  goals: string[];
  onChange: (goals: string[]) => void;
}

export function GoalChoice({ goalMap, goals, onChange }: GoalChoiceProps) {
  const { t } = useTranslation("eventOps");
  const { sectionName, profile } = useWorkspace();
  const useful = useOpenableSections().filter((key) => profile.tabsToShow.includes(key));
  const format = useFormat();
  const choices = Object.entries(goalMap).flatMap(([goal, sections]) => {
    // Keeps the goal's own order. With sections vendors and kit, of which just kit is useful, the
    // result is kit alone; a section not found adds nothing.
    const brought = sections.flatMap((key) => useful.find((each) => each === key) ?? []);
    return brought.length ? { goal, brought: format.and(brought.map(sectionName)) } : [];
  });
  return (
    <fieldset aria-label={t("goals.title")} className="tw:flex tw:flex-col tw:gap-3">
      {choices.map(({ goal, brought }) => (
        <TwCheckbox
          key={goal}
          checked={goals.includes(goal)}
          onChange={({ target }) => onChange(target.checked ? [...goals, goal] : goals.filter((each) => each !== goal))}
          label={
            <>
              {t(`groups.${goal}`)}
              <span className="tw:block tw:text-sm tw:text-ink-soft">{brought}</span>
            </>
          }
        />
      ))}
    </fieldset>
  );
}
