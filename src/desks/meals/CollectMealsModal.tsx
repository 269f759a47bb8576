/*
 * Hands out the meals of a whole team to one person who collects them. The modal goes through
 * three steps, chosen by two pieces of state: the list of teams, the form of the chosen team, and
 * the result. The form writes the collection, then passes the answer up, and that answer alone
 * moves the modal to its last step. The write also refreshes the list of teams and the pass
 * searches, whose data it makes outdated.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { id, list, number, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { readPage } from "@/kernel/api/page";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { CheckboxGroupField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { selectOnEnter } from "@/kit/inputs/select-on-enter";
import { PressableCard } from "@/kit/layout/RowCard";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { DeskDietaryNeeds } from "../passes/DeskDietaryNeeds";
import { DeskDietary, passSearches, type DeskTransport } from "../transport/desk-transport";
import { useDeskTransport } from "../transport/useDeskTransport";
import { useCrewMealsLabels } from "../useCrewMealsLabels";

/**
 * canEat comes from the server and isn't derived from people. A team with 0 is listed, but its
 * card can't be pressed.
 */
const MealTeam = record({
  id,
  name: text,
  /** How many of its people can eat now. */
  canEat: number,
  people: list(record({ passId: id, personName: text, dietary: DeskDietary })),
});
type MealTeam = Infer<typeof MealTeam>;

/**
 * given and skipped are told apart in the result: given 4 with one skipped row reads as four meals
 * and one person passed over. The rows are read as empty records because their length is all that
 * is used.
 */
const Collected = record({
  given: number,
  /** Only counted. */
  skipped: list(record({})),
  collection: record({ team: record({ name: text }), collectedByName: text }),
});
type Collected = Infer<typeof Collected>;

/**
 * The key is made from the same path that TeamForm names in refreshes; change one and the other
 * has to follow, or the counts stay as they were after a collection. A staleTime of 0 has the
 * teams asked for again whenever the modal opens, as others may have collected meanwhile.
 */
const teamsQuery = ({ path, mealTeams }: DeskTransport) =>
  queryOptions({
    queryKey: keyOfPath(`${path}/meal-teams`),
    // The rows of this one answer are the whole list shown; no further page is asked for.
    queryFn: async () => readPage(MealTeam, (await mealTeams()).data).rows,
    staleTime: 0,
    ...holdsSecret,
  });

interface CollectMealsModalProps {
  eventId?: string;
  /**
   * While this is false or absent, Collection isn't mounted. Its team and result are thus gone
   * after closing, and the modal opens on the list again.
   */
  isOpen?: boolean;
  onClose: () => void;
}

/** One person collects the meals of a team. */
export const CollectMealsModal = ({ isOpen, ...props }: CollectMealsModalProps) => isOpen && <Collection {...props} />;

/**
 * A result wins over a team, and a team over the list. The team stays set once there is a result,
 * so the title still names it, while the button that leads back to the other teams gives way to
 * "done".
 */
function Collection({ eventId, onClose }: CollectMealsModalProps) {
  const { t, countLabel } = useCrewMealsLabels();
  const transport = useDeskTransport(eventId);
  const teams = useQuery(teamsQuery(transport));
  // The row as it was when pressed. A refetch of the teams doesn't change it, so the people in an
  // open form stay put. Setting it to undefined goes back to the list and drops what was typed in
  // the form.
  const [team, setTeam] = useState<MealTeam>();
  const [result, setResult] = useState<Collected>();
  return (
    <BaseModal
      isOpen
      title={team ? t("collect.teamTitle", { team: team.name }) : t("collect.title")}
      onClose={onClose}
      actions={
        result ? (
          <Button onClick={onClose}>{t("actions.done")}</Button>
        ) : (
          <Button variant="tertiary" onClick={() => (team ? setTeam(undefined) : onClose())}>
            {t(team ? "collect.otherTeam" : "actions.cancel")}
          </Button>
        )
      }
    >
      {result ? (
        <CollectMealsResult result={result} />
      ) : team ? (
        <TeamForm transport={transport} team={team} onDone={setResult} />
      ) : (
        <div className="tw:flex tw:flex-col tw:gap-4">
          <p>{t("collect.intro")}</p>
          <LoadState
            of={teams}
            failedTitle={t("errors.loadBody")}
            empty={<EmptyState iconName="people" title={t("collect.noTeams")} description={t("collect.noTeamsBody")} />}
          >
            {(rows) =>
              rows.map((each) => (
                <PressableCard key={each.id} disabled={!each.canEat} onClick={() => setTeam(each)}>
                  <span className="tw:block tw:font-semibold tw:wrap-anywhere">{each.name}</span>
                  <span className="tw:text-sm tw:text-ink-soft">
                    {t("collect.canEat", { count: each.canEat, formatted: countLabel(each.canEat) })}
                  </span>
                </PressableCard>
              ))
            }
          </LoadState>
        </div>
      )}
    </BaseModal>
  );
}

interface TeamFormProps {
  transport: DeskTransport;
  team: MealTeam;
  /**
   * Called after the write has succeeded. If it fails, the modal stays on the form.
   */
  onDone: (result: Collected) => void;
}

/**
 * Starts with everybody in the team ticked, so the button counts them all until somebody is
 * unticked: six people with two unticked gives a count of 4. The name is trimmed on submitting.
 */
function TeamForm({ transport, team, onDone }: TeamFormProps) {
  const { t } = useCrewMealsLabels();
  const collect = useWrite({
    // The checkboxes hold the pass ids as strings and the request wants numbers, so "17" and "42"
    // go out as 17 and 42. The answer is read against Collected before anything is shown.
    write: async ({ passIds, name }: { passIds: string[]; name: string }, { key }) =>
      readAnswer(
        Collected,
        await transport.collectMeals(team.id, {
          request_key: key,
          pass_ids: passIds.map(Number),
          collected_by_name: name,
        }),
      ),
    refreshes: { path: [passSearches(transport), `${transport.path}/meal-teams`] },
    failure: (failure) => describeSectionFailure("eventDesk", failure),
  });
  return (
    <Form
      aria-label={t("collect.teamTitle", { team: team.name })}
      draftName={false}
      initialValues={{ name: "", passIds: team.people.map(({ passId }) => passId) }}
      onSubmit={async ({ name, passIds }) => onDone(await collect({ name: name.trim(), passIds }))}
    >
      {({ values: { passIds } }) => (
        <>
          <TextField name="name" label={t("collect.who")} required maxLength={120} isFirst onKeyDown={selectOnEnter} />
          <CheckboxGroupField
            name="passIds"
            label={t("collect.people")}
            required
            options={team.people.map((person) => ({
              value: person.passId,
              label: (
                <div className="tw:flex tw:flex-col tw:gap-1">
                  {person.personName}
                  <DeskDietaryNeeds card={person} />
                </div>
              ),
            }))}
          />
          <SubmitButton>{t("collect.give", { count: passIds.length })}</SubmitButton>
        </>
      )}
    </Form>
  );
}

/**
 * Tells the team and the collector as the answer has them, not as they were typed. The line about
 * skipped people is left out when there are none.
 */
function CollectMealsResult({ result: { given, skipped, collection } }: { result: Collected }) {
  const { t } = useCrewMealsLabels();
  return (
    <Callout role="status" iconName="tick-circle">
      <p>{t("collect.given", { count: given, team: collection.team.name, name: collection.collectedByName })}</p>
      {skipped.length > 0 && <p>{t("collect.skipped", { count: skipped.length })}</p>}
    </Callout>
  );
}
