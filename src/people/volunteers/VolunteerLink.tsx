/*
 * Shows how things stand with the link to a volunteer's page, and lets it be made anew or turned
 * off. Only a "confirmed" volunteer gets these controls; others get a sentence saying what is
 * needed first. Making a link resolves to a path, which becomes a full address kept in this
 * component's state, as the application itself carries only the link's state and dates.
 */
import { useState } from "react";
import { linkAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";
import type { Application } from "./volunteering";

/** The way to a volunteer's own page. Its address is told only when it is made. */
export function VolunteerLink({ eventId, application }: { eventId: string; application: Application }) {
  const { t, format } = useVolunteeringLabels();
  // makeLink has a dialog of its own, rendered at the end of the part whatever the status. If its
  // promise rejects, the empty handler keeps the rejection from going unhandled and the address
  // stays as it was.
  const { makeLink, stopLink } = useVolunteerProgrammeActions(eventId);
  // Undefined until a link is made here. It lives only as long as this component is mounted;
  // afterwards the address can't be shown again without making a new link.
  const [address, setAddress] = useState<string>();
  const { id, status, link } = application;
  const date = (moment: string | null) => format.moment(moment, { dateStyle: "medium" });
  // Guards both the address and the button that turns the link off. Once the application reports
  // another state, a remembered address is hidden too, so nobody copies one that no longer works.
  const isActive = link.state === "active";
  return (
    <Part title={t("detail.link")}>
      {status === "confirmed" ? (
        <>
          <p>
            {[
              t(`detail.linkState.${link.state}`, { date: date(link.endsAt) }),
              link.lastOpenedAt && t("detail.lastOpened", { date: date(link.lastOpenedAt) }),
            ]
              .filter(Boolean)
              .join(" · ")}
          </p>
          {address && isActive && (
            <Callout iconName="tick-circle">
              {t("detail.newLinkHint")}
              <span className="tw:flex tw:items-start tw:gap-2">
                <span className="tw:min-w-0 tw:wrap-anywhere">{address}</span>
                <Clipboard text={address} tooltipText={t("actions.copy")} copiedTooltipText={t("actions.copied")} />
              </span>
            </Callout>
          )}
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={makeLink.isPending}
              onClick={() =>
                void makeLink(application).then(
                  (path) => setAddress(linkAddressOf("volunteer", path)),
                  () => {},
                )
              }
            >
              {t("detail.newLink")}
            </Button>
            {isActive && (
              <Button
                size="sm"
                variant="ghost"
                data-confirms
                isLoading={stopLink.isPending}
                onClick={() => stopLink.start(id)}
              >
                {t("detail.turnOff")}
              </Button>
            )}
          </div>
        </>
      ) : (
        <p className="tw:text-ink-soft">{t("detail.linkNeedsAccept")}</p>
      )}
      {makeLink.dialog}
    </Part>
  );
}
