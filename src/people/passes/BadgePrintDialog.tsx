/*
 * Prepares the badges of the given passes for printing. One query fetches their data, and the
 * chosen size then decides both the layout of the document and the page size given to the print
 * dialog. Passes without a code stay among the badges, and a notice says how many there are.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { useWorkspace } from "@/workspace/useWorkspace";
import { usePassesLabels } from "../usePassesLabels";
import { BADGE_SIZES, badgesQuery, buildBadgeDocument, type BadgeSizeName } from "./badges";

interface BadgePrintDialogProps {
  passIds: string[];
  onClose: () => void;
}

export function BadgePrintDialog({ passIds, onClose }: BadgePrintDialogProps) {
  const { t, daysLabel, mealsLabel } = usePassesLabels();
  const { eventId, eventName } = useWorkspace();
  // Not part of the query, so switching the size lays out the same data again without asking the
  // server.
  const [size, setSize] = useState<BadgeSizeName>("a6");
  const badges = useQuery(badgesQuery(eventId, passIds));
  // A badge without a code counts as not issued: of 5 badges with 2 lacking one, this is 2. While
  // loading it is 0.
  const notIssued = badges.data?.filter(({ code }) => !code).length ?? 0;
  const { width, height } = BADGE_SIZES[size];
  // The document is built outside the component by a plain function, so its texts and formatters
  // are handed over ready to use.
  const labels = {
    eventName,
    notIssued: t("badges.notIssued"),
    zones: t("badges.zones"),
    days: t("badges.days"),
    meals: t("badges.meals"),
    parking: t("badges.parking"),
    qrLabel: t("badges.qrLabel"),
    photoAlt: (name: string) => t("badges.photoAlt", { name }),
    daysLabel,
    mealsLabel,
  };
  // The page stays undefined until at least one badge is there, so no empty document is offered
  // for printing.
  return (
    <PrintDialog
      title={t("badges.title", { count: passIds.length })}
      page={badges.data?.length ? buildBadgeDocument(badges.data, size, labels) : undefined}
      pageSize={`${width} ${height}`}
      onClose={onClose}
    >
      <SegmentedSwitch
        ariaLabel={t("badges.size")}
        isAutoWidth
        className="tw:self-start"
        options={(["a6", "cr80"] as const).map((value) => ({ value, label: t(`badges.sizes.${value}`) }))}
        value={size}
        onChange={setSize}
      />
      <LoadState of={badges} isEmpty={() => false}>
        {() => notIssued > 0 && <Callout iconName="info">{t("badges.someNotIssued", { count: notIssued })}</Callout>}
      </LoadState>
    </PrintDialog>
  );
}
