/*
 * Shows one tool with its state and access, and a button that turns it on or off for the event.
 * The click patches the tool and names the list's path for refreshing. The row keeps no state of
 * its own for this: the badge and the button's label follow the tool it is given.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { describeEventManagementFailure } from "../describe-failure";
import { useWorkspace } from "../useWorkspace";
import { SettingRow } from "./SettingRow";
import { toolsPath, type OrinTool } from "./tools";

interface ToolRowProps {
  tool: OrinTool;
  isHidden: boolean;
  mayEdit: boolean;
}

export function ToolRow({ tool, isHidden, mayEdit }: ToolRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "orinSettings" });
  const { brandId, eventId } = useWorkspace();
  const { slug, name, description, access, enabled } = tool;
  // Serves both as the base of the request and as the path to refresh, so the two can't drift
  // apart.
  const path = toolsPath(brandId, eventId);
  const turn = useWrite({
    write: (isOn: boolean, attempt) => apiClient.patch(`${path}/${slug}`, { enabled: isOn }, attempt),
    refreshes: { path },
    // Worded from the value that was sent, as enabled may already have changed through the
    // refresh.
    success: (_, isOn) => t(isOn ? "turnedOn" : "turnedOff", { name }),
    failure: (failure) => describeEventManagementFailure(failure),
  });
  // Access is plain text, so a value other than the two checked here simply gets no badge. The
  // click sends the opposite of the state shown: a tool that is on sends false.
  return (
    <SettingRow
      isHidden={isHidden}
      name={name}
      description={description}
      badges={
        <>
          <Badge size="small" variant={enabled ? "success" : "silver"} text={t(`state.${enabled ? "on" : "off"}`)} />
          {access === "asks_first" && <Badge size="small" variant="tertiary" text={t("asksFirst")} />}
          {access === "reads_only" && <Badge size="small" variant="tertiary" text={t("readsOnly")} />}
        </>
      }
      actions={
        mayEdit && (
          <Button
            size="sm"
            variant="tertiary"
            data-confirms
            isLoading={turn.isPending}
            onClick={() => turn.start(!enabled)}
          >
            {t(enabled ? "turnOff" : "turnOn")}
          </Button>
        )
      }
    />
  );
}
