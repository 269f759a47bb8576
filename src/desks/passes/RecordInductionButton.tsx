/*
 * Lets the desk record that the holder has had the induction, after a confirmation. The card the
 * server answers with goes to `onRecorded`, and the searches at this desk are refreshed.
 */
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { passSearches, type DeskPassCard, type PassDeskKind } from "../transport/desk-transport";
import { useDeskTransport } from "../transport/useDeskTransport";

interface RecordInductionButtonProps {
  eventId?: string;
  kind: PassDeskKind;
  card: DeskPassCard;
  onRecorded: (card: DeskPassCard) => void;
}

export function RecordInductionButton({ eventId, kind, card, onRecorded }: RecordInductionButtonProps) {
  const { t } = useTranslation("eventStaffDocuments", { keyPrefix: "desk" });
  const transport = useDeskTransport(eventId);
  const name = card.personName;
  const record = useWrite({
    // The card is handed over at the click and written as it was then. The attempt's key goes
    // along as `request_key`.
    write: (of: DeskPassCard, { key }) => transport.recordInduction(kind, of, { request_key: key }),
    confirm: { title: t("confirmTitle", { name }), message: t("confirmBody"), confirmLabel: t("confirm") },
    onSuccess(now) {
      onRecorded(now);
      // Matches of an earlier search would otherwise still list the induction as missing.
      void refresh({ path: passSearches(transport) });
    },
    success: t("done", { name }),
    failure: (failure) => describeSectionFailure("eventDesk", failure),
  });
  // The confirmation is drawn from `record.dialog`, so it has to be rendered beside the button;
  // without it nobody could confirm.
  return (
    <>
      <Button
        variant="tertiary"
        size="sm"
        startIcon={<Icon name="tick-circle" size={16} />}
        isLoading={record.isPending}
        onClick={() => record.start(card)}
        data-confirms
      >
        {t("record")}
      </Button>
      {record.dialog}
    </>
  );
}
