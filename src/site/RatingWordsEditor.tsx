/*
 * Edits a list of short words, one input for each, with buttons to add and remove. The list
 * belongs to the caller: every change goes out through `onChange` as a new array, and the inputs
 * show whatever comes back in `words`. The list can't grow here beyond `RATING_WORDS_MAX`, nor be
 * cut below one word.
 */
import { leadsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { Hint } from "@/kit/popups/Hint";
import { RATING_WORD_LENGTH, RATING_WORDS_MAX } from "./leads";
import { useLeadLabels } from "./useLeadLabels";

interface RatingWordsEditorProps {
  words: readonly string[];
  /**
   * Gets the whole list, not just the changed word. `with`, `toSpliced` and the spread each make a
   * copy, so the array in `words` is never altered. A newly added word arrives as an empty string.
   */
  onChange: (words: string[]) => void;
  /** Stands at the first word. */
  error?: string;
  /** Starts the inputs' ids. */
  idPrefix: string;
}

/** The short words from which an exhibitor's booth staff choose when they rate a lead. */
export function RatingWordsEditor({ words, onChange, error, idPrefix }: RatingWordsEditorProps) {
  const { t } = useLeadLabels();
  return (
    <div data-walkthrough={leadsWalkthrough.anchors.ratings} className="tw:flex tw:flex-col tw:gap-3">
      <Hint text={t("ratings.hint")} />
      {words.map((word, index) => {
        // Built from the place in the list, so after a removal the later words move up and take
        // over the ids before them.
        const id = `${idPrefix}-rating-${index}`;
        // Counts from one for the labels. Placeholders stop at the third, so the fifth word shows
        // the same one as the third.
        const number = index + 1;
        return (
          // oxlint-disable-next-line react/no-array-index-key -- a word is known by its place
          <FormControl key={index} htmlFor={id} label={t("ratings.word", { number })} error={!index && error}>
            <div className="tw:flex tw:items-center tw:gap-2">
              <Input
                id={id}
                className="tw:min-w-0 tw:grow"
                autoComplete="off"
                maxLength={RATING_WORD_LENGTH}
                placeholder={t(`ratings.placeholder.${Math.min(number, 3)}`)}
                value={word}
                onChange={({ target }) => onChange(words.with(index, target.value))}
              />
              {words.length > 1 && (
                <Button
                  variant="transparent"
                  size="icon"
                  aria-label={t("ratings.removeWord", { number })}
                  startIcon={<Icon name="trash" size={16} />}
                  onClick={() => onChange(words.toSpliced(index, 1))}
                />
              )}
            </div>
          </FormControl>
        );
      })}
      {words.length < RATING_WORDS_MAX && (
        <Button
          variant="tertiary"
          size="sm"
          fitContent
          startIcon={<Icon name="plus" size={14} />}
          onClick={() => onChange([...words, ""])}
        >
          {t("ratings.add")}
        </Button>
      )}
    </div>
  );
}
