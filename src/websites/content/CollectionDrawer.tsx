import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import type { Site, SiteCollection } from "../sites/site-records";
import { CollectionEntries, type OpenEntry } from "./CollectionEntries";
import { useEntryQuestion } from "./useEntryQuestion";

interface CollectionDrawerProps {
  brandId: string;
  site: Site;
  /** None while it is closed. */
  collection: SiteCollection | undefined;
  /** What is open at first, in place of the list: `{ firstFields: { external_url } }` starts a new entry. */
  firstOpen?: OpenEntry;
  onClose: () => void;
  /** Opens the collection in the content panel. */
  onManage?: () => void;
}

/** The entries of one collection, from anywhere in the website editor. */
export function CollectionDrawer({ collection, onClose, onManage, ...of }: CollectionDrawerProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const [isUnsaved, setIsUnsaved] = useState(false);
  const question = useEntryQuestion(of.site.id, setIsUnsaved);
  // It stays in sight while the drawer closes.
  const [shown, setShown] = useState(collection);
  if (collection && collection !== shown) setShown(collection);

  const leaveFor = (next: () => void) => async () => {
    if (await question.mayLeave()) next();
  };
  return (
    <Drawer
      open={!!collection}
      onClose={leaveFor(onClose)}
      title={shown?.name ?? ""}
      closeLabel={t("shell.closePanel")}
      className="tw:p-4"
      headerActions={
        onManage && (
          <Button variant="tertiary" size="sm" onClick={leaveFor(onManage)}>
            {t("canvas.manageInContent")}
          </Button>
        )
      }
    >
      {shown && <CollectionEntries key={shown.id} {...of} collection={shown} question={question} />}
      {question.dialog}
      {isUnsaved && <RouteLeavingGuard isInDialog routerWillLeave={() => false} />}
    </Drawer>
  );
}
