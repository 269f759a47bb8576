/*
 * Lets people add files to a form one by one or several at once, and take them off again. The list
 * itself is the form's value, reached through Field's value and set; only the refusal message is
 * state of this component. A picked file goes through take, which either reports why it can't be
 * used or stores a longer list.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { fileRefusal, PAPERWORK_TYPES } from "@/artists/chosen-file";
import { Button } from "@/kit/actions/Button";
import { PhotoPicker } from "@/kit/files/PhotoPicker";
import { Field, type FieldProps } from "@/kit/form/Field";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";

interface FilesFieldProps extends FieldProps<File[]> {
  /** What the button says that adds one. */
  addLabel: string;
  /** Pictures only. */
  isForPhotos?: boolean;
  /**
   * How many files the list may hold, 10 if not given. With 1, the picker offers no multiple
   * choice.
   */
  most?: number;
}

/** Files that are sent with their form, from a phone's camera too. */
export function FilesField({ addLabel, isForPhotos, most = 10, ...frame }: FilesFieldProps) {
  const { t } = useTranslation("eventVendors", { keyPrefix: "files" });
  const [refusal, setRefusal] = useState<ReactNode>();
  return (
    <Field<File[]> {...frame}>
      {({ value: files, set }) => {
        // take can run several times before the next render, while files still holds the old list.
        // This copy gathers what was taken in between. With 4 files, a limit of 6 and 3 picked at
        // once, the list grows to 5, then 6, and the third is refused; counting from files would
        // keep only the last one.
        const chosen: File[] = [...files];
        function take(file: File) {
          // Several can be picked at once. The hint says how many there can be.
          if (chosen.length >= most) return setRefusal(frame.hint);
          const isWrong = isForPhotos && !file.type.startsWith("image/");
          // The picture test comes first, so fileRefusal is asked only about files that pass it.
          // Either way the result is a key under "files" in the catalogue, and no reason clears
          // the message.
          const reason = isWrong ? "file_type" : fileRefusal(file);
          setRefusal(reason && t(reason, { name: file.name }));
          if (reason) return;
          chosen.push(file);
          // Stores a fresh copy, because chosen may still be pushed to and the form's value must
          // not change underneath it.
          set([...chosen]);
        }
        return (
          <FormControl error={refusal} className="tw:items-start">
            {files.map((file, place) => (
              <div key={`${place} ${file.name}`} className="tw:flex tw:w-full tw:items-center tw:gap-2">
                <span className="tw:min-w-0 tw:grow tw:truncate">{file.name}</span>
                <Button
                  size="icon"
                  variant="transparent"
                  aria-label={t("remove", { name: file.name })}
                  onClick={() => set(files.toSpliced(place, 1))}
                >
                  <Icon name="trash" size={16} />
                </Button>
              </div>
            ))}
            {files.length < most && (
              <PhotoPicker
                label={addLabel}
                accept={isForPhotos ? "image/*" : PAPERWORK_TYPES}
                multiple={most > 1}
                onFileSelect={take}
              />
            )}
          </FormControl>
        );
      }}
    </Field>
  );
}
