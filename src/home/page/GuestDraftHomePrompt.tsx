import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";

/** Leads back to an event that the user began before signing up. */
export function GuestDraftHomePrompt({ name }: { name?: string }) {
  const { t } = useTranslation("events");
  return (
    <Callout>
      {t("guestStart.pending.homePrompt", { name: name || t("wizard.untitledEvent") })}
      <Button as={Link} to="/start" size="sm">
        {t("guestStart.pending.homeAction")}
      </Button>
    </Callout>
  );
}
