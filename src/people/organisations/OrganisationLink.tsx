/*
 * Tells how the organisation's link stands, and sends it, makes it or turns it off. Its state
 * comes with the organisation, but its address only with the answer to makeLink, so that is kept
 * here.
 */
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Part } from "@/kit/layout/Part";
import { ShareLinkMadeNotice } from "@/workspace/ShareLinkMadeNotice";
import type { Organisation } from "../organisations";
import { useOrganisationLabels } from "../useOrganisationLabels";
import { useOrganisationWrites } from "./organisation-writes";

/** The link to the page on which an organisation names its people. */
export function OrganisationLink({ organisation }: { organisation: Organisation }) {
  const { t, dateTimeLabel } = useOrganisationLabels();
  const { makeLink, sendLink, revokeLink } = useOrganisationWrites(organisation.id);
  // Lasts as long as this component does. Once the drawer has been closed, the address can't be
  // shown again from here.
  const [path, setPath] = useState<string>();
  const { link, contactEmail } = organisation;
  const isOpen = link?.state === "active";
  // A date in lastOpenedAt tells when the page was opened, and null that it never was. Undefined
  // means that nothing was sent about it and adds no text, hence the strict comparison.
  const facts = isOpen && [
    link.expiresAt && t("link.until", { date: dateTimeLabel(link.expiresAt) }),
    link.lastOpenedAt && t("link.opened", { date: dateTimeLabel(link.lastOpenedAt) }),
    link.lastOpenedAt === null && t("link.neverOpened"),
  ];
  // The notice needs both a path and an active link, so it goes when the link is turned off,
  // though the path stays set. A making that fails or is called off changes no path, as its
  // rejection ends in the empty handler.
  return (
    <Part title={t("link.title")}>
      <p className="tw:text-ink-soft">{t("link.body")}</p>
      {facts && <p className="tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</p>}
      {path && isOpen && <ShareLinkMadeNotice kind="organisation" path={path} />}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {contactEmail && (
          <Button
            size="sm"
            variant="tertiary"
            data-confirms
            isLoading={sendLink.isPending}
            onClick={() => sendLink.start()}
          >
            {t("link.send")}
          </Button>
        )}
        <Button
          size="sm"
          variant="tertiary"
          data-confirms
          isLoading={makeLink.isPending}
          onClick={() => void makeLink({ replacesOld: isOpen }).then(setPath, () => {})}
        >
          {t(isOpen ? "link.makeNew" : "link.make")}
        </Button>
        {isOpen && (
          <Button size="sm" variant="ghost" onClick={() => revokeLink.start()}>
            {t("link.turnOff")}
          </Button>
        )}
      </div>
      {makeLink.dialog}
      {revokeLink.dialog}
    </Part>
  );
}
