import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import type { RegularList } from "./regular-lists/regular-lists";

const RegularListDialog = whenWanted(async () => (await import("./regular-lists/RegularListDialog")).RegularListDialog);

/** Has a list of the workspace e-mailed to teammates every day or week. */
export function SendRegularlyButton({ eventId, kind }: { eventId: string; kind: RegularList }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button
        size="sm"
        variant="tertiary"
        data-walkthrough="em-send-regularly"
        startIcon={<Icon name="send" size={16} />}
        onClick={() => setOpen(true)}
      >
        {t("button")}
      </Button>
      {isOpen && <RegularListDialog eventId={eventId} kind={kind} onClose={() => setOpen(false)} />}
    </>
  );
}
