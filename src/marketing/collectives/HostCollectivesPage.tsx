/*
 * Lets an event, brand or tour see its collectives and invite more of them. The list and the
 * invitation dialog get the same API path, built from the host's type and the id in the route.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import type { HostType } from "./collective";
import { InviteCollectiveDialog } from "./engagement-dialogs";
import { Engagements } from "./Engagements";

/**
 * Returns a component, so call it once per host type, outside rendering. A call during a render
 * would make a new component type each time, and React would remount the page and lose its state.
 */
export const hostCollectivesPageOf = (hostType: HostType) => () => <HostCollectivesPage hostType={hostType} />;

function HostCollectivesPage({ hostType }: { hostType: HostType }) {
  const { t } = useTranslation("collectives", { keyPrefix: "host" });
  // The type is made plural by adding an "s": "event" with id 102 gives
  // `events/102/collective-engagements`. A host type with another plural wouldn't fit.
  const path = `${hostType}s/${useParams().id}/collective-engagements`;
  const [isInviting, setInviting] = useState(false);
  return (
    <DashboardSectionShell
      title={t("heading")}
      subtitle={t("subtitle", { host: t(`kinds.${hostType}`) })}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setInviting(true)}>
          {t("invite")}
        </Button>
      }
    >
      <Engagements path={path} side="host" canManage />
      {isInviting && <InviteCollectiveDialog path={path} onClose={() => setInviting(false)} />}
    </DashboardSectionShell>
  );
}
