/*
 * Lists an event's approval rules in the order they are asked, and lets the user add, edit,
 * reorder and delete them. The rows come from the collection, except while a new order is being
 * saved, when the order being sent is shown instead. Dragging a row and moving it from its menu
 * both end in the same write. useRuleWords puts each rule into words and needs the conditions
 * query to turn ids into names. The approvers of all rules are also gathered, once each, for the
 * panel of links below the list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { SortableList } from "@/kit/drag/SortableList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { describeSectionFailure } from "../describe-failure";
import { eventTeamQuery } from "../presence";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { ApproverLinksPanel } from "./ApproverLinksPanel";
import { approvalRules, CONDITIONS, conditionOptions, conditions, conditionsQuery } from "./approvals";
import type { ApprovalRule, Approver, Condition } from "./approvals";
import { RuleForm } from "./RuleForm";
import { useApprovalLabels } from "./useApprovalLabels";
import { useRemoval } from "../useRemoval";

/** Which passes need whose approval, in the order in which the rules are asked. */
export function RulesView() {
  const { t } = useApprovalLabels();
  const { eventId } = useWorkspace();
  const list = useCollection(approvalRules);
  // Undefined while no form is open, "new" for an empty form, otherwise the rule being edited.
  const [edited, setEdited] = useState<ApprovalRule | "new">();
  const path = `event/${eventId}/approval-rules`;
  const reorder = useWrite({
    async write(rules: ApprovalRule[], attempt) {
      try {
        // The server gets the ids of the whole list in their new order, not a single move, so
        // whatever is passed to `reorder.start` must hold every rule once.
        await apiClient.put(`${path}/order`, { ids: rules.map(({ id }) => Number(id)) }, attempt);
      } finally {
        // Runs after a failure, too, so that the list goes back to the order the server holds. It
        // is awaited inside the write, which therefore doesn't settle before the refresh does.
        await refresh({ path });
      }
    },
    failure: (failure) => describeSectionFailure("eventApprovals", failure),
  });
  // While an order is being saved, the rows still carry their old places, so the array being sent
  // stands in for them. toSorted copies, which leaves the collection's own rows as they are.
  const rules = reorder.pendingInput ?? list.rows.toSorted((one, other) => one.place - other.place);
  const words = useRuleWords();

  // Disabled at both ends of the list: of three rules, the first would go to -1 and the last to 3.
  // It is also disabled while an order is being saved, so that one move is finished before the
  // next starts from it.
  const mover = (from: number, to: number) => ({
    disabled: reorder.isPending || to < 0 || to >= rules.length,
    // The rule is taken out first and then put in at its index in the shortened list: in [A, B,
    // C], moving from 2 to 1 gives [A, B] and then [A, C, B]. Both steps copy, so `rules[from]`
    // still reads the old order.
    onClick: () => reorder.start(rules.toSpliced(from, 1).toSpliced(to, 0, rules[from]!)),
  });
  const removal = useRemoval(list, () => ({
    title: t("rules.removeTitle"),
    message: t("rules.removeBody"),
    notice: t("toasts.ruleRemoved"),
  }));

  // Rules go on naming whoever has left the team, though they are asked no more.
  const team = useQuery(eventTeamQuery(eventId)).data?.members;
  // False until the team has loaded, so nobody is marked as gone just because the members aren't
  // known yet.
  const hasLeft = ({ customerId }: Approver) => !!team && !team.some((member) => member.customerId === customerId);
  // Everybody named in any step of these rules, each customerId once. The Map keeps the position
  // of the first mention but the value of the last, so a person whom two rules name differently
  // appears under the later name.
  const approversOf = (asking: ApprovalRule[]) => {
    const named = asking.flatMap(({ steps }) => steps.flatMap(({ approvers }) => approvers));
    return [...new Map(named.map((each) => [each.customerId, each])).values()];
  };
  return (
    <>
      <Card
        title={t("rules.title")}
        subtitle={t("rules.intro")}
        rightAction={
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("rules.add")}
          </Button>
        }
      >
        <LoadState
          of={list}
          empty={<EmptyState iconName="settings" title={t("rules.emptyTitle")} description={t("rules.emptyBody")} />}
        >
          {() => (
            <SortableList
              aria-label={t("rules.title")}
              items={rules}
              getItemId={({ id }) => id}
              getItemLabel={(rule) => words.when(rule)}
              onReorder={(inOrder) => !reorder.isPending && reorder.start(inOrder)}
              itemClassName="tw:flex tw:items-center tw:gap-3 tw:border tw:border-line tw:bg-surface tw:p-3"
              renderItem={(rule, { handle, index }) => (
                <>
                  {handle}
                  <div className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                    <p className="tw:font-medium">{words.when(rule)}</p>
                    <p className="tw:text-sm tw:text-ink-soft">{words.askedIn(rule)}</p>
                    {words.isAboutNothing(rule) && <p className="tw:text-sm tw:text-danger">{t("rules.isGone")}</p>}
                    {approversOf([rule])
                      .filter(hasLeft)
                      .map(({ customerId, name }) => (
                        <p key={customerId} className="tw:text-sm tw:text-danger">
                          {labelled(t("rules.hasLeft"), name)}
                        </p>
                      ))}
                  </div>
                  <RowMenu
                    name={words.when(rule)}
                    actions={[
                      { label: t("common:edit"), onClick: () => setEdited(rule) },
                      { label: t("common:moveUp"), ...mover(index, index - 1) },
                      { label: t("common:moveDown"), ...mover(index, index + 1) },
                      { label: t("common:delete"), variant: "danger", onClick: () => removal.remove(rule) },
                    ]}
                  />
                </>
              )}
            />
          )}
        </LoadState>
      </Card>
      <ApproverLinksPanel eventId={eventId} approvers={approversOf(rules)} hasLeft={hasLeft} />
      {edited && <RuleForm rule={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
      {removal.dialog}
    </>
  );
}

/** A rule in plain words. */
function useRuleWords() {
  const { t, format } = useApprovalLabels();
  // Undefined until it has loaded: names then show as a dash, and isAboutNothing stays false.
  // Afterwards one condition whose ids are all gone is enough for isAboutNothing, even if the
  // rule's other conditions still have choices.
  const { data } = useQuery(conditionsQuery(useWorkspace().eventId));
  /** Whatever took the place of something that was deleted, the rule doesn't know it. Kinds can't be deleted. */
  const isAboutNothing = (rule: ApprovalRule) =>
    !!data &&
    conditions.some(
      (condition) =>
        condition !== "organisationKinds" &&
        rule[condition].length > 0 &&
        !conditionOptions(condition, data).some(({ value }) => rule[condition].includes(value)),
    );
  // An id without a choice becomes a dash instead of being dropped: a rule for the types 4 and 9,
  // of which 9 was deleted, still shows two entries.
  function namesOf(rule: ApprovalRule, condition: Condition): string {
    const options = conditionOptions(condition, data);
    return format.or(rule[condition].map((id) => options.find(({ value }) => value === id)?.label ?? "—"));
  }
  return {
    isAboutNothing,
    // Conditions without ids are left out. If none is left, join gives an empty string, and `||`
    // puts the text for a rule without conditions in its place.
    when: (rule: ApprovalRule): string =>
      conditions
        .filter((condition) => rule[condition].length)
        .map((condition) => labelled(t(CONDITIONS[condition].label), namesOf(rule, condition)))
        .join(" · ") || t("rules.always"),
    // Two steps without labels, the first with Ana and Ben and the second with Cy, read "Ana or
    // Ben → Cy" in English. A label is added to the names of its own step only.
    askedIn: ({ steps }: ApprovalRule): string =>
      steps
        .map(({ label, approvers }) => {
          const names = format.or(approvers.map(({ name }) => name));
          return label ? t("rules.step", { label, names }) : names;
        })
        .join(" → "),
  };
}
