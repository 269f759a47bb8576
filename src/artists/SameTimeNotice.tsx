/*
 * Warns of the plans that clash with the given one, as `plannedWith` picks them out of those from
 * `usePlans`. Each is named by its title, failing that by its people, failing that by its kind,
 * with its time and place in brackets.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { useCollection } from "@/workspace/useCollection";
import { artists } from "./artists";
import { plannedWith, usePlans, type Plan } from "./schedule/same-time";
import { useScheduleFormat } from "./schedule/useScheduleFormat";

/** Says what else needs the same room or people at that time, while something does. */
export function SameTimeNotice({ plan }: { plan: Plan }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { formatItemTimeRange } = useScheduleFormat();
  const format = useFormat();
  const artistList = useCollection(artists).rows;
  const others = plannedWith(plan, usePlans());
  if (!others.length) return null;
  // The names come in the order of the artist list, not of `people`, and ids that it lacks are
  // skipped.
  const namesOf = (people: readonly string[]) =>
    format.and(artistList.filter(({ id }) => people.includes(id)).map(({ name }) => name));
  return (
    <Callout iconName="warning" role="status">
      {t("conflicts.sameTime")}
      <ul>
        {others.map(({ key, title, people, kind, place, startAt, endAt }) => (
          <li key={key}>
            {[
              "·",
              title || namesOf(people) || t(`programmingKinds.${kind}`),
              `(${[formatItemTimeRange({ startAt, endAt }), place].filter(Boolean).join(", ")})`,
            ].join(" ")}
          </li>
        ))}
      </ul>
    </Callout>
  );
}
