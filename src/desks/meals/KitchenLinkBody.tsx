/*
 * Shows the kitchen how many people eat at each meal of a day, behind a desk link. The token gives
 * the door that is asked, and the chosen day is part of both the request and its cache key. The
 * answer brings the days to choose from, the day that it is about and the meals, so the page draws
 * itself from the answer and uses the choice just to ask for the next one.
 */
import { keepPreviousData, queryOptions, useQuery } from "@tanstack/react-query";
import { useChosenDay } from "@/artists/useChosenDay";
import { readAnswer } from "@/kernel/api/record";
import { OutdatedNote } from "@/kernel/cache/OutdatedNote";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import { RecordList } from "@/kit/display/RecordList";
import { FormControl } from "@/kit/form/FormControl";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { KitchenCount } from "../crew-meals";
import { deskClient, linkDoor } from "../transport/desk-door";
import { useCrewMealsLabels } from "../useCrewMealsLabels";
import { KitchenMealLine } from "./KitchenMealLine";

function countsQuery(token: string, day: string | undefined) {
  const door = linkDoor(token);
  // Each day has its own entry under the path of the kitchen, so going back to a day finds its
  // earlier counts. The previous answer stays on the page while another day loads, and the counts
  // are asked for again every minute, 60,000 milliseconds.
  return queryOptions({
    queryKey: [...keyOfPath(`${door.path}/kitchen`), { day }],
    queryFn: async () => readAnswer(KitchenCount, await deskClient(door).get("kitchen", { params: { day } })),
    placeholderData: keepPreviousData,
    refetchInterval: 60_000,
    ...holdsSecret,
  });
}

/** How many people on shift eat at each meal of a day, for the kitchen; it names nobody. */
export function KitchenLinkBody({ token }: { token: string }) {
  const { t, dayLabel, otherNeedsIn } = useCrewMealsLabels();
  // Undefined when no day is chosen. The request then names none, and the page shows the day that
  // the answer gives.
  const [chosen, setChosen] = useChosenDay();
  const counts = useQuery(countsQuery(token, chosen));
  return (
    <section aria-label={t("kitchen.title")} className="tw:flex tw:flex-col tw:gap-5">
      <p className="tw:text-ink-soft">{t("kitchen.intro")}</p>
      <OutdatedNote of={counts} />
      <LoadState of={counts} failedTitle={t("errors.loadTitle")}>
        {({ days, day, meals }) => {
          // Two days or more give a choice, one day gives a heading, and none gives neither. The
          // selected option follows the day in the answer, not the chosen one: while a new day
          // loads, the old day stays selected above its own counts, so label and numbers belong
          // together. If the day isn't among the options, the select is empty.
          const options = days.map((value) => ({ value, label: dayLabel(value) }));
          return (
            <>
              {options.length > 1 && (
                <FormControl label={t("kitchen.day")} htmlFor="kitchen-day">
                  <Select
                    id="kitchen-day"
                    options={options}
                    value={options.find(({ value }) => value === day) ?? null}
                    onChange={(option) => option && setChosen(option.value)}
                  />
                </FormControl>
              )}
              {options.length === 1 && <h2 className="tw:text-lg tw:font-semibold">{dayLabel(day)}</h2>}
              {meals.length ? (
                <RecordList isFramed>
                  {meals.map((meal, place) => (
                    <KitchenMealLine key={place} meal={{ ...meal, otherNeeds: otherNeedsIn(meal) }} />
                  ))}
                </RecordList>
              ) : (
                <EmptyState iconName="utensils" titleAs="h2" title={t("kitchen.emptyTitle")} />
              )}
            </>
          );
        }}
      </LoadState>
    </section>
  );
}
