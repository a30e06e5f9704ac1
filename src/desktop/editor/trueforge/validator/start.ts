import { wireBulkValidator } from './bulk/bulk_validator';
import { wireValidationModal } from './card/modal';
import { publishValidator } from './published';
import { wireSingleValidators } from './single/single_validator';

/** Binds the single and the bulk validator, and the modal in which they show details. */
export function wireValidators(): void {
  wireValidationModal();
  wireSingleValidators();
  wireBulkValidator();
  publishValidator();
}
