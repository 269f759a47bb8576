import { useState } from "react";
import { ScanField } from "@/kit/inputs/ScanField";
import { Callout } from "@/kit/status/Callout";
import { plainCode } from "@/kit/values/typed-search";
import type { KitItem } from "./kit-items";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";

interface KitDeskProps {
  items: KitItem[] | undefined;
  onFound: (item: KitItem) => void;
}

/** A tag that is scanned or typed opens what comes next: handing it out, or taking it back. */
export function KitDesk({ items, onFound }: KitDeskProps) {
  const { t } = useLostPropertyLabels();
  const [typed, setTyped] = useState("");
  const [unknown, setUnknown] = useState("");

  function find(text: string): void {
    const wanted = text.trim().toLowerCase();
    if (!wanted || !items) return;
    const alike = items.filter(({ tag }) => tag && plainCode(tag) === plainCode(wanted));
    // A batch has no tag, but a name.
    const item =
      items.find(({ tag }) => tag?.toLowerCase() === wanted) ??
      items.find(({ tag, name }) => !tag && name.toLowerCase() === wanted) ??
      // Not where "112" may be the key 1-12 or 11-2.
      (alike.length === 1 ? alike[0] : undefined);
    setUnknown(item ? "" : text.trim());
    setTyped(item ? "" : text);
    if (item) onFound(item);
  }

  return (
    <div className="tw:flex tw:max-w-[560px] tw:flex-col tw:gap-3">
      <ScanField
        label={t("desk.scan")}
        value={typed}
        disabled={!items}
        onChange={(text) => {
          setTyped(text);
          setUnknown("");
        }}
        onEnter={find}
      />
      {unknown && (
        <Callout iconName="warning" role="alert">
          {t("desk.unknownTag", { tag: unknown })}
        </Callout>
      )}
    </div>
  );
}
