/*
 * Shows a brand's ticket designs as cards, from which each can be opened, duplicated, made the
 * default or deleted. The cards come from one query, and the duplicate and delete writes name the
 * brand as what they refresh. Creating happens in a dialog that hands back the new design, and the
 * screen then goes on to that design's own address.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useWrite } from "@/kernel/form/useWrite";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ticketDesignsWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { cutText } from "@/kit/values/cut-text";
import {
  deleteDesign,
  designsAddress,
  designsQuery,
  duplicateDesign,
  type TicketDesign,
} from "../ticket-design-service";
import { DesignFacts } from "./DesignFacts";
import { DesignSketch } from "./DesignSketch";
import { NewTicketDesignModal } from "./NewTicketDesignModal";
import { useMakeDefault } from "./useMakeDefault";

export function DesignLibrary({ brandId, showStaffOnlyBadge }: { brandId: string; showStaffOnlyBadge: boolean }) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "library" });
  const goOn = useGoOn();
  const designs = useQuery(designsQuery(brandId));
  // Besides showing the dialog, this decides when its starters are fetched, as the dialog's query
  // is enabled only while it is open.
  const [isCreating, setIsCreating] = useState(false);
  const makeDefault = useMakeDefault(brandId);
  const duplicate = useWrite({
    // The name fields for designs take 160 characters. Cutting the old name to 140 leaves about 20
    // for the words that the translation puts around it, so a copy of a design with a
    // 160-character name can still fit.
    write: ({ id, name }: TicketDesign, attempt) =>
      duplicateDesign(brandId, id, t("copyName", { name: cutText(name, 140) }), attempt),
    refreshes: { brandId },
    success: t("duplicated"),
    failure: t("failed"),
  });
  // The question asked before deleting is rendered through `remove.dialog` at the end of the
  // markup, so that element has to stay there.
  const remove = useWrite({
    write: (design: TicketDesign) => deleteDesign(brandId, design.id),
    refreshes: { brandId },
    // The brand's default design gets a message of its own, since deleting it concerns more than
    // that one design.
    confirm: ({ name, isDefault }) => ({
      title: t("deleteTitle"),
      message: t(isDefault ? "deleteDefaultMessage" : "deleteMessage", { name }),
      confirmLabel: t("delete"),
      tone: "danger",
    }),
    success: t("deleted"),
    failure: t("failed"),
  });
  // An empty list is truthy too, so the walkthrough is also enabled for a brand without designs;
  // it only waits for the answer.
  useWalkthrough(ticketDesignsWalkthrough, { enabled: !!designs.data });

  // The sketch and the name link to the same address, so the sketch's link is hidden from screen
  // readers and left out of the tab order. `isFirst` compares with 0 and is therefore false while
  // the designs are loading or failed to load: only a list known to be empty offers the new design
  // as the default.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      badge={showStaffOnlyBadge && <StaffOnlyBadge />}
      walkthroughId="ticket-designs-intro"
      actions={
        <Button
          startIcon={<Icon name="plus" />}
          data-walkthrough="ticket-designs-create"
          onClick={() => setIsCreating(true)}
        >
          {t("create")}
        </Button>
      }
    >
      <LoadState
        of={designs}
        failedTitle={t("loadFailed")}
        empty={<EmptyState iconName="ticket" title={t("empty")} description={t("emptyMessage")} />}
      >
        {(all) => (
          <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(100%,22rem),1fr))] tw:gap-4">
            {all.map((design) => (
              <li key={design.id}>
                <SurfaceCard className="tw:flex tw:h-full tw:items-start tw:gap-4">
                  <Link to={designsAddress(brandId, design.id)} tabIndex={-1} aria-hidden>
                    <DesignSketch document={design.document} />
                  </Link>
                  <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:items-start tw:gap-1.5">
                    <Link
                      to={designsAddress(brandId, design.id)}
                      className="tw:font-semibold tw:wrap-anywhere tw:text-ink tw:hover:underline"
                    >
                      {design.name}
                    </Link>
                    {design.isDefault && <Badge variant="success" text={t("default")} />}
                    <DesignFacts design={design} />
                  </div>
                  <RowMenu
                    name={design.name}
                    actions={[
                      { label: t("edit"), to: designsAddress(brandId, design.id) },
                      { label: t("duplicate"), onClick: () => duplicate.start(design) },
                      !design.isDefault && { label: t("makeDefault"), onClick: () => makeDefault.start(design) },
                      { label: t("delete"), variant: "danger", onClick: () => remove.start(design) },
                    ]}
                  />
                </SurfaceCard>
              </li>
            ))}
          </ul>
        )}
      </LoadState>
      <NewTicketDesignModal
        brandId={brandId}
        isOpen={isCreating}
        isFirst={designs.data?.length === 0}
        onClose={() => setIsCreating(false)}
        onCreated={({ id }) => goOn(designsAddress(brandId, id))}
      />
      {remove.dialog}
    </DashboardSectionShell>
  );
}
