import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";

/** What the user can do about a write that somebody else's got ahead of. */
export interface Conflict {
  loadTheirs: () => void;
  /** Missing where the change can't be made to the newer version. */
  keepMine?: () => void;
}

export interface ConflictTexts {
  message?: string;
  loadTheirs?: string;
  keepMine?: string;
}

/** Says that somebody else was first, and offers their version or one's own change on top of it. */
export function ConflictChoice({ conflict, texts = {} }: { conflict: Conflict; texts?: ConflictTexts }) {
  const { t } = useTranslation();
  return (
    <Callout role="alert" iconName="warning">
      <p>{texts.message ?? t("form.conflict")}</p>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button variant="tertiary" size="xs" onClick={conflict.loadTheirs}>
          {texts.loadTheirs ?? t("form.loadTheirs")}
        </Button>
        {conflict.keepMine && (
          <Button variant="tertiary" size="xs" onClick={conflict.keepMine}>
            {texts.keepMine ?? t("form.keepMine")}
          </Button>
        )}
      </div>
    </Callout>
  );
}
