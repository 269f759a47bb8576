/*
 * Sends one volunteer the link to their own page, reports how it went and shows the button as
 * loading meanwhile.
 */
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { sendVolunteerLinks } from "@/people/volunteer-links";
import { describeSectionFailure } from "@/workspace/describe-failure";

interface SendVolunteerPageButtonProps {
  eventId: string;
  volunteerId: string;
  name: string;
}

/** Volunteers read the safety induction on their own page. */
export function SendVolunteerPageButton({ eventId, volunteerId, name }: SendVolunteerPageButtonProps) {
  const { t } = useTranslation("eventDesk", { keyPrefix: "blockers.induction_missing" });
  const send = useWrite({
    isLetter: true,
    // The sender takes a list, so the single id is wrapped, and `approve` is set with it. Nothing
    // on the card changes afterwards: the induction still counts as missing until it is recorded.
    write: (id: string, attempt) => sendVolunteerLinks(eventId, { volunteerIds: [id], approve: true }, attempt),
    success: t("sent", { name }),
    failure: (failure) => describeSectionFailure("eventDesk", failure),
  });
  return (
    <Button
      size="sm"
      variant="tertiary"
      data-confirms
      isLoading={send.isPending}
      onClick={() => send.start(volunteerId)}
    >
      {t("action")}
    </Button>
  );
}
