/*
 * Shows which design a message uses and lets the user choose another from previews in a dialog.
 * The choice lives with the caller as `designId`, and only the dialog's open state is kept here.
 * One list of designs serves both the current name and the dialog.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { EmailPreviewFrame } from "./EmailPreviewFrame";
import { useDesignList } from "../hub/messaging-api";
import type { MessagingDesign } from "../hub/messaging-records";

/** The design with this id; for "" the brand's default. */
const designInUse = (designs: MessagingDesign[] | undefined, designId: string) =>
  designs?.find(({ id, isDefault }) => (designId ? id === designId : isDefault));

interface DesignPickerProps {
  brandId: string;
  /** "" follows whatever is the brand's default when the message goes out. */
  designId: string;
  onChange: (designId: string) => void;
}

export function DesignPicker({ brandId, designId, onChange }: DesignPickerProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "designs" });
  const designs = useDesignList(brandId);
  const [isOpen, setOpen] = useState(false);
  // Undefined while the list loads or if the id isn't in it; the text for the brand's default
  // shows then.
  const inUse = designInUse(designs.data, designId);
  // The caller decides on the mark. In the dialog it follows `isDefault`; beside the button it
  // follows an empty `designId`, so a default design that was picked by its own id appears without
  // it.
  const nameOf = (design: MessagingDesign, isMarked: boolean) => design.name + (isMarked ? ` · ${t("default")}` : "");
  function choose({ id, isDefault }: MessagingDesign) {
    // Picking the default stores "" rather than its id, so the message follows when the brand
    // changes its default. With “a” as default, choosing “a” gives "" and choosing “b” gives “b”.
    onChange(isDefault ? "" : id);
    setOpen(false);
  }
  // The dialog compares designs by reference, which works because `inUse` comes from the same
  // list.
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
      <div className="tw:min-w-0">
        <div className="tw:text-sm tw:font-medium">{t("inUse")}</div>
        <div className="tw:text-ink-soft">{inUse ? nameOf(inUse, !designId) : t("brandDefault")}</div>
      </div>
      <Button variant="tertiary" onClick={() => setOpen(true)}>
        {t("choose")}
      </Button>
      <BaseModal isOpen={isOpen} size="lg" title={t("chooseTitle")} onClose={() => setOpen(false)}>
        <LoadState of={designs} failedTitle={t("loadFailed")}>
          {(all) => (
            <ul className="tw:grid tw:gap-4 tw:sm:grid-cols-2">
              {all.map((design) => (
                <li key={design.id} className="tw:overflow-hidden tw:rounded-card tw:border tw:border-line">
                  <EmailPreviewFrame html={design.previewHtml} title={design.name} height={200} />
                  <div className="tw:flex tw:items-center tw:justify-between tw:gap-2 tw:border-t tw:border-line tw:p-3">
                    <span className="tw:font-medium">{nameOf(design, design.isDefault)}</span>
                    <Button variant="tertiary" size="sm" disabled={design === inUse} onClick={() => choose(design)}>
                      {t(design === inUse ? "inUseShort" : "useThis")}
                    </Button>
                  </div>
                </li>
              ))}
            </ul>
          )}
        </LoadState>
      </BaseModal>
    </div>
  );
}
