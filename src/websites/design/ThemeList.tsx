/*
 * Shows the brand's named looks as buttons and lets those who may manage them add or delete one.
 * Choosing a look only hands its tokens to the caller, which decides what to do with them. A new
 * theme is made from the tokens shown at that moment, so a look that is still being tried out can
 * be kept by name before the site itself is saved. Both writes come from useSiteDesign, and their
 * dialogs are rendered beside the list.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { isSame } from "@/kernel/form/form-values";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import type { SiteThemeTokens } from "../page/theme-tokens";
import { clearFailedWrites } from "../saving/useSaveStatus";
import type { SiteTheme } from "../sites/site-queries";
import { Swatches } from "./Swatches";
import { useSiteDesign } from "./useSiteDesign";

interface ThemeListProps {
  brandId: string;
  siteId: string;
  themes: SiteTheme[];
  /** The look that is shown now. */
  tokens: SiteThemeTokens;
  /**
   * Gets the tokens without the theme's id, so the site isn't tied to the theme it was taken from.
   */
  onChoose: (tokens: SiteThemeTokens) => void;
  /**
   * Covers both the delete menu of a row and the button for a new theme. Choosing a look is
   * possible without it.
   */
  canManage: boolean;
}

/** The looks that the brand keeps by name. */
export function ThemeList({ brandId, siteId, themes, tokens, onChoose, canManage }: ThemeListProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.design" });
  const { t: common } = useTranslation();
  const { saveTheme, deleteTheme } = useSiteDesign(brandId, siteId);
  const [isNaming, setIsNaming] = useState(false);
  return (
    <>
      {themes.length > 0 ? (
        <ul className="tw:flex tw:flex-col tw:gap-1">
          {themes.map((theme) => {
            // Looks are compared by their tokens and not by id. Two themes with equal tokens are
            // both marked, and after a change to a single colour neither is.
            const isChosen = isSame(theme.tokens, tokens);
            return (
              <li
                key={theme.id}
                className={cn(
                  "tw:flex tw:items-center tw:rounded-control tw:border tw:border-line tw:pr-1 tw:hover:bg-hover",
                  isChosen && "tw:border-accent tw:bg-accent-soft tw:hover:bg-accent-soft",
                )}
              >
                <button
                  type="button"
                  aria-pressed={isChosen}
                  onClick={() => onChoose(theme.tokens)}
                  className="tw:flex tw:min-h-10 tw:min-w-0 tw:grow tw:items-center tw:gap-3 tw:rounded-control tw:px-2.5 tw:text-left tw:font-medium tw:-outline-offset-2"
                >
                  <Swatches of={theme.tokens} />
                  <span className="tw:truncate">{theme.name}</span>
                </button>
                {canManage && (
                  <RowMenu
                    name={theme.name}
                    actions={[
                      {
                        label: common("delete"),
                        startIcon: "trash",
                        variant: "danger",
                        // Starts the deletion with its question. The dialog for it is rendered
                        // once at the end of the component and serves all rows.
                        onClick: () => deleteTheme.start(theme),
                      },
                    ]}
                  />
                )}
              </li>
            );
          })}
        </ul>
      ) : (
        <p className="tw:text-sm tw:text-ink-soft">{t("noThemes")}</p>
      )}
      {canManage && (
        <Button
          variant="tertiary"
          size="sm"
          fitContent
          startIcon={<Icon name="plus" size={14} />}
          onClick={() => setIsNaming(true)}
        >
          {t("saveAsTheme")}
        </Button>
      )}
      <FormDialog
        isOpen={isNaming}
        size="sm"
        title={t("saveAsTheme")}
        initialValues={{ name: "" }}
        onSubmit={({ name }) => saveTheme({ name: name.trim(), tokens })}
        onClose={() => {
          // Someone who closes the dialog after a failed save has given up on it, so the failure
          // is cleared from the site's save status.
          clearFailedWrites(siteId, "themes");
          setIsNaming(false);
        }}
      >
        <TextField name="name" label={t("themeName")} required isFirst />
      </FormDialog>
      {deleteTheme.dialog}
    </>
  );
}
