/*
 * Puts a question under an incident with two buttons, found and lost. Either one leads to the lost
 * property section of the open event and carries the incident's id, summary and location along.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";

interface LostOrFoundPromptProps {
  incident: { id: string; summary: string; location: string };
}

/** Leads from an incident to lost property, which takes over what is known of the thing. */
export function LostOrFoundPrompt({ incident }: LostOrFoundPromptProps) {
  const { t } = useTranslation("eventKit", { keyPrefix: "incidentLink" });
  const { eventId } = useWorkspace();
  const navigate = useNavigate();
  return (
    <Callout iconName="question">
      {t("question")}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {(["found", "lost"] as const).map((log) => (
          <Button
            key={log}
            size="sm"
            variant="tertiary"
            onClick={() => {
              // Only the choice and the incident's id go into the address. The summary and the
              // place travel in the router's navigation state, so somebody who opens a copied
              // address arrives without them.
              const address = sectionAddress(eventId, "lost_property", { log, incident: incident.id });
              // What people wrote stays out of the address.
              void navigate(address, { state: { description: incident.summary, where: incident.location } });
            }}
          >
            {t(log)}
          </Button>
        ))}
      </div>
    </Callout>
  );
}
