import { TagsInput, type TagsInputProps } from "../TagsInput";

export interface TagsFieldProps extends Omit<TagsInputProps, "onInputChange"> {
  touched?: boolean;
  onChangeInput?: (text: string) => void;
}

/** Free tags: they may hold spaces, never repeat, and what is typed is added on leaving the field. */
export function TagsField({ error, touched = true, onChangeInput, ...rest }: TagsFieldProps) {
  return <TagsInput allowSpaces addOnBlur error={touched && error} onInputChange={onChangeInput} {...rest} />;
}
