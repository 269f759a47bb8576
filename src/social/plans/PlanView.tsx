/*
 * Shows one content plan with its facts and a page of its ideas, and hosts the dialogs that change
 * them. PlanView loads the plan for the page named in the address, and corrects that page when it
 * lies past the end. OpenPlan gets the loaded plan, keeps track of which dialog is open and starts
 * the writes, while PlanFacts lists the plan's details. The writes share the plan's address, and
 * one busy flag made from them holds back further changes until they finish.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { Pagination } from "@/kit/table/Pagination";
import { comma } from "@/kit/values/sentences";
import { FocusedItemUnavailable } from "../frame/focused-item";
import type { PostComposerProps } from "../publish/composer/PostComposer";
import type { SocialPublishingAccount } from "../publish/publishing-accounts";
import { socialAccountOptionLabel } from "../accounts/social-accounts";
import type { ContentPlanDetail, ContentPlanItem } from "./content-plan";
import { IdeaForm } from "./IdeaForm";
import { IDEAS_A_PAGE, planDetailQuery, type PlanAddress } from "./plan-cache";
import { PlanForm } from "./PlanForm";
import { PlanIdea } from "./PlanIdea";
import { SuggestedIdeas, SuggestIdeas, type SuggestedIdea } from "./SuggestIdeas";
import { IdeaTaken, usePlanItemDelete, usePlanItemUpdate, usePlanUpdate } from "./plan-writes";

interface PlanViewProps {
  plan: PlanAddress;
  accounts: SocialPublishingAccount[];
  compose: (composer: Pick<PostComposerProps, "initialValues">) => void;
  /**
   * Leaves the plan: used by the back button, by the notice for a plan that can't be found, and
   * after archiving.
   */
  onClose: () => void;
}

/** One content plan with its ideas, a page at a time. */
export function PlanView({ plan: address, accounts, compose, onClose }: PlanViewProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  // The page lives in the address under its own prefix, not in state.
  const { page, change } = useListAddress({ prefix: "idea_" });
  const plan = useQuery({
    ...planDetailQuery(address, page, IDEAS_A_PAGE),
    // What is said of the plan stays while another page of its ideas loads.
    placeholderData: (earlier: ContentPlanDetail | undefined) => earlier,
  });
  // Until the first answer arrives these defaults keep the page from counting as past the end.
  const { total = 0, totalPages = 1 } = plan.data?.itemsPagination ?? {};
  // Happens, for example, when the last idea on page 3 is deleted and two pages remain: 3 > 2.
  // Placeholder data is left out, because its counts belong to an earlier request. A plan without
  // ideas is left out too, as it shows its empty state instead.
  const isPastEnd = !plan.isPlaceholderData && total > 0 && page > totalPages;
  // The first page is written as no parameter at all, so page 1 has a single address.
  const turnTo = (next: number) => change({ page: next > 1 ? String(next) : undefined });
  // An effect event reads the current `totalPages` when it runs, so the effect below can depend on
  // `isPastEnd` alone.
  const turnBack = useEffectEvent(() => turnTo(totalPages));
  // Changing the address is a side effect and so can't happen during the render.
  useEffect(() => {
    if (isPastEnd) turnBack();
  }, [isPastEnd]);
  // Applies only when there is nothing to show. If a refresh fails while data is at hand, the plan
  // stays on screen with an alert and a way to retry. The hooks have to stay above this early
  // return.
  if (!plan.data && failureStatus(plan.error) === 404) return <FocusedItemUnavailable onBack={onClose} />;
  return (
    <>
      <Button
        variant="ghost"
        size="sm"
        fitContent
        className="tw:-ml-3"
        startIcon={<Icon name="chevron-left" size={16} />}
        onClick={onClose}
      >
        {t("filters.all")}
      </Button>
      {plan.isError && plan.data && <RefreshFailedAlert onRetry={plan.refetch} />}
      <LoadState of={plan} failedTitle={t("openFailed")}>
        {(data) => (
          <OpenPlan
            address={address}
            plan={data}
            accounts={accounts}
            isTurning={plan.isPlaceholderData || isPastEnd}
            onTurn={turnTo}
            compose={compose}
            onClose={onClose}
          />
        )}
      </LoadState>
    </>
  );
}

interface OpenPlanProps {
  address: PlanAddress;
  plan: ContentPlanDetail;
  accounts: SocialPublishingAccount[];
  /**
   * True while the ideas at hand aren't those of the wanted page. Just the list gives way to a
   * loading panel; the plan's card and the page buttons stay.
   */
  isTurning: boolean;
  onTurn: (page: number) => void;
  compose: PlanViewProps["compose"];
  onClose: () => void;
}

function OpenPlan({ address, plan, accounts, isTurning, onTurn, compose, onClose }: OpenPlanProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  // Three states in one: undefined is closed, "new" opens an empty idea form, and an item opens
  // the form for that idea.
  const [editing, setEditing] = useState<ContentPlanItem | "new">();
  // Holds the idea itself and not only its id, since the dialog shows its title and concept and
  // the delete is given this very copy.
  const [deleting, setDeleting] = useState<ContentPlanItem>();
  const [isEditingPlan, setEditingPlan] = useState(false);
  // Undefined means closed. An empty array still counts as open, so adding the last suggestion
  // doesn't by itself close the panel.
  const [suggested, setSuggested] = useState<SuggestedIdea[]>();
  // Asks before it writes; the question is shown by `archive.dialog`, which has to be rendered
  // below.
  const archive = usePlanUpdate(address, {
    confirm: {
      title: t("archive.title"),
      message: t("archive.description"),
      confirmLabel: t("archive.action"),
    },
    failure: t("archive.failed"),
    onSaved() {
      onClose();
      showToast(t("archive.saved"));
    },
  });
  const changeState = usePlanItemUpdate(address, t("statusUpdated"));
  const remove = usePlanItemDelete(address);
  const isArchived = plan.status === "archived";
  // Shared by all ideas and the plan's own buttons: while one status change runs, the other rows
  // are held back as well.
  const isBusy = archive.isPending || changeState.isPending || remove.isPending;
  // These come from the answer on screen, not from the address, so during a page turn the
  // pagination still marks the earlier page.
  const { page, total, totalPages } = plan.itemsPagination;

  // Shown in the section header when there are ideas and in the empty state when there are none,
  // so the two places don't repeat each other. An archived plan gets `false`, which renders
  // nothing.
  const ideaButtons = !isArchived && (
    <>
      <SuggestIdeas brandId={address.brandId} plan={plan} onSuggested={setSuggested} />
      <Button variant="tertiary" startIcon={<Icon name="plus" />} disabled={isBusy} onClick={() => setEditing("new")}>
        {t("addIdea")}
      </Button>
    </>
  );
  // Archiving and status changes send the whole plan or idea with just the status replaced; a
  // plan's null event is passed as undefined. An added suggestion is removed by identity, so two
  // with equal text stay distinct. A successful delete closes its dialog. If it fails with
  // `IdeaTaken`, the dialog goes on with the latest copy, so the next confirmation concerns what
  // is then shown, or closes when there is none. After other failures it stays open as it was.
  return (
    <>
      <Card
        title={plan.title}
        subtitle={plan.brief}
        addition={<StatusBadge status={plan.status} text={t(`planStatuses.${plan.status}`)} />}
        rightAction={
          !isArchived && (
            <>
              <Button variant="tertiary" disabled={isBusy} onClick={() => setEditingPlan(true)}>
                {t("editPlan")}
              </Button>
              <Button
                variant="tertiary"
                isLoading={archive.isPending}
                disabled={isBusy}
                onClick={() => archive.start({ ...plan, eventId: plan.eventId ?? undefined, status: "archived" })}
              >
                {t("archive.action")}
              </Button>
            </>
          )
        }
      >
        <PlanFacts plan={plan} />
      </Card>
      <SectionHeader title={t("ideas", { count: total })} actions={total > 0 && ideaButtons} />
      {isTurning ? (
        <LoadingPanel rows={6} />
      ) : total === 0 ? (
        <EmptyState title={t("noIdeas")} actions={ideaButtons} />
      ) : (
        <SurfaceCard className="tw:p-0 tw:md:p-0">
          <ul>
            {plan.items.map((item) => (
              <PlanIdea
                key={item.id}
                item={item}
                plan={plan}
                isBusy={isBusy}
                onChangeStatus={(status) => changeState.start({ item, input: { ...item, status } })}
                onEdit={() => setEditing(item)}
                onDelete={() => setDeleting(item)}
                compose={compose}
              />
            ))}
          </ul>
        </SurfaceCard>
      )}
      {totalPages > 1 && <Pagination current={page} total={totalPages} onChange={onTurn} />}
      {archive.dialog}
      {isEditingPlan && (
        <PlanForm brandId={address.brandId} accounts={accounts} plan={plan} onClose={() => setEditingPlan(false)} />
      )}
      {suggested && (
        <SuggestedIdeas
          address={address}
          ideas={suggested}
          onAdded={(idea) => setSuggested((ideas) => ideas?.filter((each) => each !== idea))}
          onClose={() => setSuggested(undefined)}
        />
      )}
      {editing && (
        <IdeaForm
          address={address}
          plan={plan}
          idea={editing === "new" ? undefined : editing}
          onClose={() => setEditing(undefined)}
        />
      )}
      {deleting && (
        <ConfirmModal
          isOpen
          tone="danger"
          title={t("deleteConfirm.title")}
          confirmLabel={t("deleteConfirm.confirm")}
          cancelLabel={t("deleteConfirm.keep")}
          isLoading={remove.isPending}
          onClose={() => setDeleting(undefined)}
          onConfirm={() =>
            void remove(deleting).then(
              () => setDeleting(undefined),
              // What somebody else has made of the idea may still be worth keeping.
              (failure: unknown) => failure instanceof IdeaTaken && setDeleting(failure.latest ?? undefined),
            )
          }
        >
          <p className="tw:font-medium tw:text-ink">{deleting.title}</p>
          <p>{deleting.concept}</p>
          <p className="tw:mt-2 tw:mb-0">{t("deleteConfirm.description")}</p>
        </ConfirmModal>
      )}
    </>
  );
}

function PlanFacts({ plan }: { plan: ContentPlanDetail }) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const { t: kindName } = useTranslation("socialPublish", { keyPrefix: "composer.mediaKinds" });
  const { t: social } = useTranslation("social");
  const format = useFormat();
  // Without a date range both ends are undefined, which the next line counts as within.
  const { earliestPlannedOn: first, latestPlannedOn: last } = plan.itemsDateRange ?? {};
  // Both ends of the plan belong to it. For a plan from 1 to 30 June, ideas from 1 to 30 June are
  // within, while a first idea on 28 May makes the range of idea days appear as a fact of its own.
  const isWithin = !first || !last || (first >= plan.startsOn && last <= plan.endsOn);
  // A falsy value leaves the whole entry out when the list is rendered: `false` for ideas within
  // the plan's days or for no accounts, undefined for no event, and the empty text that joining no
  // media kinds gives.
  const facts = [
    { label: t("columns.goal"), value: t(`form.objectives.${plan.objective}`) },
    { label: t("columns.days"), value: format.dayRange(plan.startsOn, plan.endsOn) },
    { label: t("ideasOn"), value: !isWithin && format.dayRange(first, last) },
    { label: t("filters.event"), value: plan.event?.name },
    {
      label: t("form.accounts"),
      value:
        plan.accounts.length > 0 &&
        plan.accounts.map((account) => <div key={account.id}>{socialAccountOptionLabel(account, social)}</div>),
    },
    { label: t("ideaForm.mediaKind"), value: plan.itemMediaKinds?.map((kind) => kindName(kind)).join(comma()) },
  ];
  // The label doubles as the key, so two facts shown together need different labels in each
  // language.
  return (
    <DefinitionList>
      {facts.map(
        ({ label, value }) =>
          value && (
            <DefinitionItem key={label} label={label}>
              {value}
            </DefinitionItem>
          ),
      )}
    </DefinitionList>
  );
}
