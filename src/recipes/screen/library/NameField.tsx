import type { ComponentProps } from "react";
import { TextField } from "../../../shell/ui";

type NameFieldProps = ComponentProps<typeof TextField> & { refusal: string };

/** A field for a name, with the reason why the name was refused. */
export function NameField({ refusal, children, ...field }: NameFieldProps) {
  return (
    <TextField autoComplete="off" aria-invalid={refusal !== "" || undefined} {...field}>
      {refusal && (
        <small className="pv-field-error" role="alert">
          {refusal}
        </small>
      )}
      {children}
    </TextField>
  );
}
