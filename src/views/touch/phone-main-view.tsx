// The planner window on a phone.
import { PhoneForm } from '../../devices/phone/phone-form.tsx'
import { TouchMainView } from './touch-main-view.tsx'

export function PhoneMainView() {
  return (
    <TouchMainView>
      <PhoneForm />
    </TouchMainView>
  )
}
