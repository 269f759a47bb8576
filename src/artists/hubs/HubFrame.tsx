/*
 * Lays out the common page of a hub: title, way back, search, print action and the states of
 * loading, failure and absence. Two loads stand before the content. The hub itself comes first,
 * then the further lists the page depends on, and only inside both is the page's own render
 * function called with the hub's data. A hub that can't be found gets an empty state with a link
 * to the list it belongs to, while a failed refresh of a hub already loaded keeps the content and
 * adds a warning.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { isForbiddenError, isNotFoundError } from "@/kernel/api/http-errors";
import type { Action } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { hubsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { sectionAddress, type SectionKey } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { HubSearch } from "./HubSearch";

interface HubFrameProps<Hub> {
  /**
   * Picks the group of translations for the "not found" texts and the walkthrough anchor of the
   * content, so a new kind needs both.
   */
  kind: "performer" | "stage" | "day";
  hub: UseQueryResult<Hub>;
  /** The lists that stand on the page too; the first that is missing. */
  reading: { data: unknown; isError: boolean; error: unknown; isFetching: boolean; refetch: () => unknown };
  /**
   * Given by the page, which may have to use a general word while the name is still loading. It is
   * replaced when the hub is gone.
   */
  title: string;
  subtitle?: ReactNode;
  /** Where one finds another one, when this one is gone. */
  list: SectionKey;
  /** Beside the title, such as the way to the next day. */
  steps?: ReactNode;
  actions?: Action[];
  /**
   * Gets data that is there, so a page needn't check the hub or the lists in "reading" for loading
   * again.
   */
  children: (hub: Hub) => ReactNode;
}

/** The page of an act, a stage or a day. On paper its controls are left out. */
export function HubFrame<Hub>(props: HubFrameProps<Hub>) {
  const { kind, hub, reading, title, subtitle, list, steps, actions = [], children } = props;
  const { t } = useTranslation("eventHubs");
  const { eventId } = useWorkspace();
  const navigate = useNavigate();
  // The anchor on the content is rendered with the hub's data, so the tour waits for that and a
  // little longer.
  useWalkthrough(hubsWalkthrough, { enabled: !!hub.data, delayMs: 1200 });
  // Holds only without data. If a refresh finds nothing but an earlier answer is still held, the
  // old content stays under the "outdated" warning.
  const isGone = !hub.data && isNotFoundError(hub.error);
  // Goes back in the browser's history where there is some. A page opened in a fresh tab has a
  // history of 1, so no click handler is set and the address of the dashboard is what remains.
  const back = {
    to: sectionAddress(eventId, "dashboard"),
    label: t("common.back"),
    onClick: history.length > 1 ? () => void navigate(-1) : undefined,
  };
  // The inner LoadState is told that nothing is empty, because an event without any journeys or
  // sets must still show its hub, with the cards saying so themselves.
  return (
    <DashboardSectionShell
      title={isGone ? t(`${kind}.notFoundTitle`) : title}
      subtitle={!isGone && subtitle}
      back={back}
      secondaryActions={isGone ? undefined : [...actions, { label: t("common.print"), onClick: () => print() }]}
      actions={<HubSearch eventId={eventId} />}
    >
      {steps}
      {hub.data && hub.isError && (
        <Callout iconName="warning" role="alert" className="tw:print:hidden">
          {t("common.outdated")}
          <Button size="sm" variant="tertiary" isLoading={hub.isFetching} onClick={() => void hub.refetch()}>
            {t("common.retry")}
          </Button>
        </Callout>
      )}
      {isGone ? (
        <EmptyState
          iconName="question"
          title={t(`${kind}.notFoundTitle`)}
          description={t(`${kind}.notFoundDescription`)}
          actions={
            <Button variant="tertiary" onClick={() => void navigate(sectionAddress(eventId, list))}>
              {t(`${kind}.backToLineup`)}
            </Button>
          }
        />
      ) : (
        <LoadState of={hub} failedTitle={isForbiddenError(hub.error) && t("common.forbidden")}>
          {(data) => (
            <LoadState of={reading} isEmpty={() => false}>
              {() => (
                <div
                  data-walkthrough={hubsWalkthrough.anchors[kind]}
                  aria-busy={hub.isPlaceholderData}
                  className="tw:flex tw:flex-col tw:gap-4 tw:md:gap-5"
                >
                  {children(data)}
                </div>
              )}
            </LoadState>
          )}
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}

/** The cards of a hub: what the show needs at the left, what stands around it at the right. */
export const HubColumns = ({ children: [left, right] }: { children: [ReactNode, ReactNode] }) => (
  <div className="tw:grid tw:items-start tw:gap-4 tw:md:gap-5 tw:xl:grid-cols-2">
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:md:gap-5">{left}</div>
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:md:gap-5">{right}</div>
  </div>
);
