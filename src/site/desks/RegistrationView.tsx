/*
 * Puts this device's registration desk on one page with its setup, its counts and the walk-ups. A
 * single query feeds them and is asked again every 30 seconds, so that the counts keep up while
 * the page stays open. The setup dialog is opened here by local state, whereas sharing a link is
 * left to the parent.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { EventRegistrationDesk } from "@/desks/EventRegistrationDesk";
import { registrationQuery } from "@/desks/registration-setup";
import { useRegistrationLabels } from "@/desks/useRegistrationLabels";
import { WalkUpsCard } from "@/desks/WalkUpsCard";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { registrationWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { RegistrationSetupDialog } from "./RegistrationSetupDialog";

interface RegistrationViewProps {
  eventId: string;
  /**
   * Only says which kind of link is wanted; the parent does the rest.
   */
  onShareLink: (kind: "kiosk" | "registration") => void;
}

/** The registration desk on this device, how it is set up, and how it goes. */
export function RegistrationView({ eventId, onShareLink }: RegistrationViewProps) {
  const { t, countLabel } = useRegistrationLabels();
  // The interval is added to a copy of the shared options, so other users of registrationQuery are
  // not made to poll by this page.
  const view = useQuery({ ...registrationQuery(eventId), refetchInterval: 30_000 });
  // The dialog is mounted only while this is true, so each opening is handed the setup that was
  // fetched last.
  const [isSettingUp, setSettingUp] = useState(false);
  // Names for the elements a walkthrough step points at. They have to stay on the setup button,
  // the kiosk button and the desk's wrapper below.
  const { anchors } = registrationWalkthrough;
  // The anchored elements exist only once the data is there, so the walkthrough waits for it. The
  // hook itself stays outside the LoadState callback because hooks must run in the same order on
  // each render.
  useWalkthrough(registrationWalkthrough, { enabled: !!view.data });
  return (
    <LoadState of={view} failedTitle={t("errors.loadTitle")}>
      {({ setup, counts, questions, look, walkUp }) => (
        <>
          <p>{t("view.intro")}</p>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button
              variant="tertiary"
              startIcon={<Icon name="settings" />}
              data-walkthrough={anchors.setup}
              onClick={() => setSettingUp(true)}
            >
              {t("view.setup")}
            </Button>
            <Button
              variant="tertiary"
              startIcon={<Icon name="link" />}
              data-walkthrough={anchors.kiosk}
              onClick={() => onShareLink("kiosk")}
            >
              {t("view.kiosk")}
            </Button>
            <Button variant="tertiary" startIcon={<Icon name="link" />} onClick={() => onShareLink("registration")}>
              {t("view.deskLink")}
            </Button>
          </div>
          <div className="tw:w-full tw:max-w-[720px]" data-walkthrough={anchors.print}>
            <EventRegistrationDesk eventId={eventId} printsOnCheckIn={setup.printOnCheckIn} />
          </div>
          <StatStrip
            items={[
              { key: "in", label: t("view.checkedIn"), value: countLabel(counts.deskCheckIns) },
              { key: "badges", label: t("view.badges"), value: countLabel(counts.badges) },
              { key: "reprints", label: t("view.reprints"), value: countLabel(counts.reprints) },
            ]}
          />
          <WalkUpsCard walkUp={walkUp} />
          {isSettingUp && (
            <RegistrationSetupDialog
              eventId={eventId}
              setup={setup}
              questions={questions}
              look={look}
              onClose={() => setSettingUp(false)}
            />
          )}
        </>
      )}
    </LoadState>
  );
}
