import { Clipboard } from "../../actions/Clipboard";
import { TagsInput, type TagsInputProps } from "../../inputs/TagsInput";

export interface TagsFieldProps extends Omit<TagsInputProps, "onInputChange"> {
  touched?: boolean;
  onChangeInput?: (text: string) => void;
  /** Gives every tag a control that copies this text, such as the link that applies a code. */
  copyText?: (tag: string) => string;
}

/** Free tags: they may hold spaces, never repeat, and what is typed is added on leaving the field. */
export function TagsField({ error, touched = true, onChangeInput, copyText, ...rest }: TagsFieldProps) {
  return (
    <TagsInput
      allowSpaces
      addOnBlur
      error={touched && error}
      onInputChange={onChangeInput}
      renderTagSuffix={copyText && ((tag) => <Clipboard text={copyText(tag)} />)}
      {...rest}
    />
  );
}
