/*
 * Shows one application in a panel over the list and lets the reviewer decide on it. The listed
 * row supplies the id and the title, while a query of its own reads the full record, which the
 * body blocks and the offered decisions come from. Approval goes through the form in the body, and
 * the other decisions go through a dialog; both end in decide, which sends the version the
 * reviewer saw. When the server does not carry the decision out, a notice is kept for that
 * application and shown above its details.
 */
import { useQuery } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { Form } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { RecordPanel } from "@/kit/dialogs/RecordPanel";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { promoterApplicationReviewWalkthrough as walkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useTeamTenant } from "../commission/useTeamTenant";
import { applicantNameOf, isBeingRead, type Decision, type PromoterApplication } from "./application";
import { applicationFailureText, inApplicationWords } from "./application-failures";
import { applicationQuery, applicationsPath, POLL_MS } from "./application-service";
import { DecisionDialog } from "./decision-dialogs";
import { ApprovalFields } from "./decision-fields";
import { NEW_DECISION, tallyDecisionResult, type DecisionValues } from "./decisions";
import * as blocks from "./review-blocks";
import { useDecide } from "./useDecide";

interface ApplicationReviewProps {
  /** As the list has it. */
  listed: PromoterApplication;
  /**
   * The neighbours in the list; without one, the step in that direction gets no handler.
   */
  previous?: PromoterApplication;
  next?: PromoterApplication;
  /**
   * Offered as a shortcut once the application shown no longer waits for a decision.
   */
  nextWaiting?: PromoterApplication;
  canApproveForBrand: boolean;
  onOpen: (application: PromoterApplication) => void;
  onClose: () => void;
}

/** One application over its list, with the decision on it. */
export function ApplicationReview(props: ApplicationReviewProps) {
  // Stepping to a neighbour changes these props without remounting the component, so the state
  // below outlives a step. Whatever belongs to one application must therefore carry its id or its
  // record.
  const { listed, previous, next, nextWaiting, canApproveForBrand, onOpen, onClose } = props;
  const { t } = useTranslation("promoterApplications");
  const tenant = useTeamTenant();
  // Ties the approve button in the panel's actions to the form in the body. The button stands
  // outside the form element, so without this id it would submit nothing.
  const formId = useId();
  const isPhone = useWindowWidth((width) => width < 640);
  // With a stale time of 0, opening an application reads it again even if a copy is cached,
  // because a decision should rest on the record as it is now.
  const detail = useQuery({
    ...applicationQuery(tenant, listed.id),
    staleTime: 0,
    // An interval from looksAgainAfter goes first; otherwise the record is polled while
    // isBeingRead holds for it. A false result stops the polling, and the data can still be
    // undefined here.
    refetchInterval: (query) => looksAgainAfter(query) || (isBeingRead(query.state.data) && POLL_MS),
  });
  const application = detail.data;
  // Taken from the listed row, so the title has a name before the detail has loaded.
  const name = applicantNameOf(listed);
  useWalkthrough(walkthrough, { enabled: application?.status === "applied" });

  // Keeps the record as it was when the button was pressed. A poll may bring a newer one while the
  // dialog is open, but the decision still goes out for the one the reviewer was looking at.
  const [asking, setAsking] = useState<{ decision: Decision; seen: PromoterApplication }>();
  // The id stops a notice about one application from appearing over another after a step to a
  // neighbour.
  const [refused, setRefused] = useState<{ id: string; notice: string }>();
  const question = useConfirm();
  const write = useDecide(tenant);
  // Asks for the screening again with an empty body, then refreshes what lies under the
  // applications path.
  const askOrin = useWrite({
    write: (id: string, attempt) => apiClient.post(`${applicationsPath(tenant)}/${id}/screening`, {}, attempt),
    refreshes: { path: applicationsPath(tenant) },
    success: t("orin.askedAgain"),
    failure: applicationFailureText,
  });

  // Both ways of deciding end here. The write takes a list, so the one application is wrapped in
  // an array, and the answer is tallied as it would be for several.
  async function decide(decision: Decision, seen: PromoterApplication, values: DecisionValues) {
    const { done, moved } = tallyDecisionResult(await write({ ...values, decision, applications: [seen] }));
    // A decision that went through clears an earlier notice. Otherwise moved picks the text: with
    // done falsy and moved truthy the notice is review.movedNotice, and with both falsy it is
    // review.unavailableNotice. If the write throws, this line isn't reached and the old notice
    // stays.
    setRefused(done ? undefined : { id: seen.id, notice: moved ? "movedNotice" : "unavailableNotice" });
  }
  // Approving for the whole brand needs a second yes. The form awaits this answer for a scope
  // other than "event", and a no keeps the form open for editing instead of sending.
  const confirmsBrand = () =>
    question.confirm({
      title: t("review.brandConfirmTitle", { name }),
      message: t("review.scopeBrandHint"),
      confirmLabel: t("review.brandConfirm"),
    });

  // The record itself lists the decisions it allows. While nothing has loaded this gives false, so
  // no decision is offered.
  const offers = (decision: Decision) => !!application?.decisions.includes(decision);
  // Gives false when the decision isn't offered, which React renders as nothing. That check also
  // backs the assertion in the click handler: the button exists only when there is an application.
  const opener = (decision: Decision, label: string, anchor?: string) =>
    offers(decision) && (
      <Button
        variant="tertiary"
        disabled={write.isPending}
        data-walkthrough={anchor}
        onClick={() => setAsking({ decision, seen: application! })}
      >
        {label}
      </Button>
    );
  // Approve is a submit button, so the form's own checks and the brand question run before decide.
  // An application that is still loading, or that allows no decision, gets a way back to the list
  // instead.
  const actions = application?.decisions.length ? (
    <>
      {opener("request_info", t(isPhone ? "mobile.ask" : "actions.askForMore"), walkthrough.anchors.askForMore)}
      {opener("decline", t("actions.decline"))}
      {offers("approve") && (
        <Button type="submit" form={formId} isLoading={write.isPending}>
          {t("actions.approve")}
        </Button>
      )}
    </>
  ) : (
    <Button variant="tertiary" onClick={onClose}>
      {t("review.backToList")}
    </Button>
  );
  // A missing neighbour leaves its handler undefined rather than a function that would open
  // nothing.
  const steps = {
    previousLabel: t("review.previous"),
    nextLabel: t("review.next"),
    onPrevious: previous && (() => onOpen(previous)),
    onNext: next && (() => onOpen(next)),
  };

  // The body is keyed by the application's id, so a step to a neighbour mounts a fresh form and a
  // half-filled approval is not carried over to the next person. The dialog of the brand question
  // is rendered outside the load state, next to the decision dialog.
  return (
    <RecordPanel title={name || t("review.title")} steps={steps} actions={actions} onClose={onClose}>
      <LoadState
        of={inApplicationWords(detail)}
        loading={<LoadingPanel rows={6} label={t("review.loading")} />}
        failedTitle={t("review.loadFailedTitle")}
      >
        {(shown) => (
          <div key={shown.id} className="tw:flex tw:flex-col tw:gap-4">
            {refused?.id === shown.id && <Callout iconName="warning">{t(`review.${refused.notice}`)}</Callout>}
            {shown.status === "approved" && (
              <Callout iconName={shown.removedFromTeam ? "info" : "tick-circle"}>
                {t(
                  shown.removedFromTeam
                    ? "review.removedNotice"
                    : shown.approvedScope === "brand"
                      ? "review.approvedForBrand"
                      : "review.approvedForEvent",
                )}
              </Callout>
            )}
            {shown.status !== "applied" && nextWaiting && (
              <Callout iconName="info">
                {t("review.nextWaiting", { name: applicantNameOf(nextWaiting) })}
                <Button variant="tertiary" size="sm" onClick={() => onOpen(nextWaiting)}>
                  {t("review.openNext")}
                </Button>
              </Callout>
            )}
            <div className="tw:grid tw:items-start tw:gap-4 tw:md:grid-cols-[minmax(0,4fr)_minmax(0,3fr)] tw:md:grid-rows-[auto_1fr]">
              <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
                <blocks.ApplicationSummary application={shown} />
                <blocks.InfoRequestBlock application={shown} />
                <blocks.ApplicationAnswers application={shown} />
              </div>
              <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:md:row-span-2">
                <blocks.OrinScreeningBlock
                  application={shown}
                  askOrinAgain={() => askOrin.start(shown.id)}
                  isAskingOrin={askOrin.isPending}
                />
                {offers("approve") && (
                  <Card title={t("review.decisionHeading")} data-walkthrough={walkthrough.anchors.decide}>
                    <Form
                      id={formId}
                      initialValues={NEW_DECISION}
                      draftName={false}
                      onSubmit={async (values, { keepEditing }) =>
                        values.scope === "event" || (await confirmsBrand())
                          ? decide("approve", shown, values)
                          : keepEditing()
                      }
                    >
                      <ApprovalFields count={1} eventIds={[shown.eventId]} canApproveForBrand={canApproveForBrand} />
                    </Form>
                  </Card>
                )}
              </div>
              <blocks.ApplicationHistory history={shown.history} />
            </div>
          </div>
        )}
      </LoadState>
      {question.dialog}
      {asking && (
        <DecisionDialog
          decision={asking.decision}
          applications={[asking.seen]}
          canApproveForBrand={canApproveForBrand}
          onSubmit={(values) => decide(asking.decision, asking.seen, values)}
          onClose={() => setAsking(undefined)}
        />
      )}
    </RecordPanel>
  );
}
