interface AccountForm {
  name: string
  email: string
  telegram_id: string
  password: string
  is_beta: boolean
}

/** Reads a form's fields for the request. An empty password is left out. */
export const accountOf = ({ name, email, telegram_id, password, is_beta }: AccountForm) => ({
  name: name.trim(),
  email: email.trim(),
  telegram_id: telegram_id.trim() || null,
  is_beta,
  ...(password && { password }),
})
