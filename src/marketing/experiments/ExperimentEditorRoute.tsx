/*
 * The page for creating, editing and following one experiment, with a setup tab and a results tab.
 * The outer component works out the ids and checks access; the inner one loads the experiment and
 * builds the header from it. The setup form reports unsaved changes upwards, and these disable the
 * header's actions until they are saved. After creation the page replaces its address with that of
 * the saved experiment, and after deletion it goes back to the list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { experimentsBuilderWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ExperimentsAccessCallout, useExperimentsAccess } from "./access";
import { ExperimentResults } from "./ExperimentResults";
import { experimentQuery } from "./experiments-service";
import { ExperimentSetup } from "./ExperimentSetup";
import { ExperimentStatus } from "./ExperimentStatus";
import { useExperimentActions } from "./useExperimentActions";

export function ExperimentEditorRoute(props: { eventId?: string; basePath?: string }) {
  const { id = "", experimentId = "" } = useParams();
  // Props win over the address. The default basePath uses the eventId settled just before it, so
  // with id 5 and no props it is /event/5/experiments.
  const { eventId = id, basePath = `/event/${eventId}/experiments` } = props;
  if (!useExperimentsAccess().hasAccess) return <ExperimentsAccessCallout />;
  // The key remounts the editor for another experiment, so the deleted and dirty flags of one
  // never reach the next.
  return <ExperimentEditor key={experimentId} {...{ eventId, experimentId, basePath }} />;
}

function ExperimentEditor({
  eventId,
  experimentId,
  basePath,
}: Record<"eventId" | "experimentId" | "basePath", string>) {
  const { t } = useTranslation("experiments");
  const format = useFormat();
  const goOn = useGoOn();
  const { tab } = useParams();
  // The word "new" in place of an id means there is nothing to load yet.
  const isNew = experimentId === "new";
  const [isDeleted, setDeleted] = useState(false);
  // Switched off after deletion, so the page doesn't ask for an experiment that is gone while it
  // is being left.
  const query = useQuery({ ...experimentQuery(eventId, experimentId), enabled: !isNew && !isDeleted });
  const experiment = query.data;
  const [isDirty, setDirty] = useState(false);
  const { actionsOf, dialogs } = useExperimentActions(eventId, () => {
    setDeleted(true);
    return goOn(basePath, { replace: true });
  });
  // Has to stay above the early return, since React needs the same hooks on every render.
  useWalkthrough(experimentsBuilderWalkthrough, { enabled: (isNew || !!experiment) && tab !== "results" });

  const back = { to: basePath, label: t("title") };
  // Covers loading and failure alike. Below this point a missing experiment can only mean a new
  // one.
  if (!isNew && !experiment)
    return (
      <DashboardSectionShell title={t("experiment")} back={back}>
        <LoadState of={query}>{() => null}</LoadState>
      </DashboardSectionShell>
    );

  const { next, others = [] } = experiment ? actionsOf(experiment) : {};
  // A missing date stays undefined instead of being formatted. With only a start the subtitle says
  // when it started, with both it gives the range, and without a start there is none. Unsaved
  // changes to an existing experiment take the subtitle over.
  const [from, to] = [experiment?.startedAt, experiment?.endedAt].map((day) => day && format.day(day));
  return (
    <DashboardSectionShell
      title={experiment?.name ?? t("create")}
      subtitle={isDirty && experiment ? t("saveFirst") : from && t(to ? "ranFromTo" : "startedOn", { from, to })}
      badge={experiment && <ExperimentStatus {...experiment} />}
      back={back}
      actions={
        next && (
          <Button
            variant={experiment?.status === "running" ? "tertiary" : "primary"}
            data-confirms
            disabled={next.disabled || isDirty}
            onClick={next.onClick}
          >
            {next.label}
          </Button>
        )
      }
      secondaryActions={others.map((action) => action && { ...action, disabled: action.disabled || isDirty })}
      tabsPath={`${basePath}/${experimentId}/edit`}
      tabs={[
        {
          value: "setup",
          label: t("tabs.setup"),
          content: (
            <ExperimentSetup
              {...{ eventId, experiment }}
              onDirtyChange={setDirty}
              onCreated={({ id }) => goOn(`${basePath}/${id}/edit`, { replace: true })}
            />
          ),
        },
        {
          value: "results",
          label: t("tabs.results"),
          disabled: isNew,
          walkthroughId: "experiments-builder-results",
          content: experiment && <ExperimentResults {...{ eventId, experiment }} />,
        },
      ]}
    >
      {dialogs}
    </DashboardSectionShell>
  );
}
