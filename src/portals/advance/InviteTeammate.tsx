/*
 * Shows a card whose button opens the invitation dialog; Portal renders it only until the
 * sign-off.
 */
import { useState } from "react";
import { useAdvancePlanLabels } from "@/artists/useAdvancePlanLabels";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { laterDialog } from "../later-dialog";

/**
 * Loaded by a dynamic import, so the form's code needn't come with the page.
 */
const InviteDialog = laterDialog(async () => (await import("./InviteDialog")).InviteDialog);

/** Lets somebody of the act's team help to fill in the advance. */
export function InviteTeammate({ token }: { token: string }) {
  const { t } = useAdvancePlanLabels();
  // Kept here and not in the dialog, which reports its closing through onClose.
  const [isOpen, setOpen] = useState(false);
  return (
    <Card title={t("portal.invite.title")} subtitle={t("portal.invite.intro")}>
      <Button variant="tertiary" onClick={() => setOpen(true)}>
        {t("portal.invite.open")}
      </Button>
      <InviteDialog isOpen={isOpen} token={token} onClose={() => setOpen(false)} />
    </Card>
  );
}
